/*
 * Refuses times below 1 ms or over a second beyond the time passed, and impossibly fast ones on
 * the catalogue's version of a level.
 */
#include "src/server/match/MatchLevels.h"

#include "src/shared/records/Catalogues.h"

namespace Brastel {

bool IsPossibleTime(const std::string& levelId, int levelVersion, int64_t time, TimeSpan passed) {
    if (time < 1 || time > passed.TotalMilliseconds() + 1000) return false;
    const StockLevel* level = GetCatalogues().levels.Find(levelId);
    // An author time of 60000 allows 30000 but not 29999.
    return !level || level->version != levelVersion || time * 2 >= level->authorTime;
}

}
