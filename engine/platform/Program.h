// Other programs of the device. They get their arguments as they are: no shell reads them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace Brastel::Program {

using Command = std::vector<std::string>;  // the program's name, then its arguments

// Starts it and goes on; it may outlive the game. False when the device doesn't have it.
bool Start(const Command& command);

// Starts the first one that the device has. The task gives the line that it answers, or an empty text when it
// ends in failure; it fails with a FileError when the device has none of them.
Task<std::string> Ask(const std::vector<Command>& commands);

}
