// What kind of device this is and what its owner prefers.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Brastel::Device {

std::string Language();  // "fr"; "en" where the system doesn't say
std::string Culture();   // "fr-CA"; the language alone where it names no country

// What the displays offer, in frames a second, from low to high. Empty without a display.
std::vector<int> RefreshRates();

// While a run is shown nobody may touch anything for minutes, and the screen has to stay on.
void KeepScreenOn(bool value);

int64_t UsedMemory();  // by this program, in bytes; 0 where the system doesn't say

}
