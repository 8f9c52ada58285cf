// Where replays and the lists of runs lie.
#pragma once

#include <string>

#include "engine/files/Folders.h"

namespace Brastel::ReplayFolders {

inline std::string Local() { return Folders::Data() + "/replays/local"; }    // runs on finished levels
inline std::string Editor() { return Folders::Data() + "/replays/editor"; }  // test runs of own levels

}
