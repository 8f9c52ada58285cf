#include "src/server/match/MatchLevels.h"

#include "src/server/Server.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

bool IsPossibleTime(const Server& server, const std::string& levelId, int levelVersion, int64_t time,
                    DateTime since) {
    if (time < 1 || time > (server.clock.Now() - since).TotalMilliseconds() + 1000) return false;
    const StockLevel* level = GetCatalogues().levels.Find(levelId);
    return !level || level->version != levelVersion || time * 2 >= level->authorTime;
}

}
