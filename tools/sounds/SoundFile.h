// Sound files on the disk.
#pragma once

#include <string>

#include "tools/sounds/Synthesizer.h"

namespace Brastel {

// Music is compressed, effects keep every bit, as they may hum in a loop. An effect has one channel, so that
// it can be placed.
void WriteSound(const std::string& path, const Samples& samples, bool isMusic);
Samples ReadSound(const std::string& path);

}
