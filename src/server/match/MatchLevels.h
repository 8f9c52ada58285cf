// What matches need to know of levels.
#pragma once

#include <string>

#include "engine/data/DateTime.h"

namespace Brastel {

class Server;

// Whether a run that was under way since then can have taken that long. Nobody is twice as fast as the author
// of a level that comes with the game.
bool IsPossibleTime(const Server& server, const std::string& levelId, int levelVersion, int64_t time,
                    DateTime since);

}
