// Levels for those who were put into a race, and recorded runs on them that take the empty places.
#pragma once

#include <deque>
#include <vector>

#include "src/server/match/MatchMember.h"
#include "src/server/matchmaking/Matchmaking.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/levels/StockLevels.h"

namespace Brastel {

// One that all of them have unlocked; the event's own in event races. Null when there is no such level.
const StockLevel* ChooseLevel(Server& server, QueueType queue, const std::vector<Party>& parties);

// Fills the race up to that many players: with earlier runs of others, and with the author's, who takes his
// time against beginners. Levels without any stay as they are.
void AddOpponents(Server& server, const StockLevel& level, size_t players, std::deque<MatchMember>& members);

// Keeps the best runs of a race on a level that comes with the game, to run again for others.
class RunCutter;
void KeepRuns(Server& server, const Race& race, const RunCutter& cutter);

}
