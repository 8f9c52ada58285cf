// Tells whether a level is still the one on which a run was made.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

struct LevelData;

// A digest of all that can change how a run goes: what one touches, its places, scripts, laps and gravity.
// What is only looked at, say colours, decoration and names, doesn't count, nor do the order of records and
// groups that only keep things together.
std::string GetCourseHash(const LevelData& level);
// Not by the letter, as groups round where things are.
bool IsSameCourse(std::string_view hash, std::string_view other);

// Earlier versions had others for levels of objects. What they gave for this one, grouped as it is now and
// not at all.
bool IsFormerCourseHash(std::string_view hash, const LevelData& level);
std::vector<std::string> GetFormerCourseHashes(const LevelData& level);

}
