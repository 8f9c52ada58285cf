// Tells whether a level is still the one on which a run was made.
#pragma once

#include <string>

namespace Brastel {

struct LevelData;

// A digest of all that can change how a run goes: what one touches, its places, scripts, laps and gravity.
// What is only looked at, say colours, decoration and names, doesn't count, nor does the order of records.
std::string GetCourseHash(const LevelData& level);

}
