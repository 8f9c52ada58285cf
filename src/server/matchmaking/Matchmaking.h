// Puts those who wait into races. Too few for a race get company after a while: recorded runs, where the
// queue allows them.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

class Match;
class Matches;
class Server;

// Players who race together, or one alone.
struct Party {
    std::vector<UserRoom> members;
    DateTime joinedDate;  // when the last one was in, as the steady clock has it
    int rating = 0;
};

// Which parties race now, each list a race. The rest goes on waiting. `parties` come in the order in which
// they have joined, and `playerCount` make a full race.
std::vector<std::vector<Party>> PlanRaces(
    QueueType queue, size_t playerCount, std::vector<Party> parties, DateTime now);

void RunMatchmaking(Server& server, Matches& matches);

// Tells those of a match who haven't come once more that it waits for them.
void RemindPlayers(Server& server, const Match& match);
// The match doesn't hold its players any more.
void ReleasePlayers(Server& server, const Match& match);

}
