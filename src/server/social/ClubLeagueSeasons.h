// The course of the club league: when its seasons start and end, and what each club has reached.
#pragma once

#include <vector>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Starts and ends seasons when they are due.
void RunClubLeague(Server& server);
// Works out the points of groups whose runs have changed.
void ScoreClubLeague(Server& server);
// The others of its group in that season, the older clubs first.
std::vector<Club> GetRivals(Server& server, const Club& club, const ClubLeagueSeason& season);

}
