// What matches need to know of levels.
#pragma once

#include <string>

#include "engine/data/DateTime.h"

namespace Brastel {

// Whether a run can have taken that long, with so much time for it. Nobody is twice as fast as the author of
// a level that comes with the game.
bool IsPossibleTime(const std::string& levelId, int levelVersion, int64_t time, TimeSpan passed);

}
