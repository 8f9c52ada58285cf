// The club league: groups of clubs that compare their members' best runs on the same levels.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;
struct Run;

// The season that clients see: the running one, else the last one, else the first to come.
ClubLeagueSeason GetClubLeagueSeason(Server& server);
// The running one, else the next, whose levels nobody knows yet.
ClubLeagueSeason GetNextClubLeagueSeason(Server& server);
// Members who were there when it began: so nobody runs for two clubs.
bool CanParticipate(const User& user, const Club& club, const ClubLeagueSeason& season);

// A player's new best run: if it counts in the league it gets its five marks, and the points of the group are
// worked out anew in a moment.
void CountInClubLeague(Server& server, Run& run);
// The same after runs have gone, or a club.
void ScoreClubLeagueGroupSoon(Server& server, int leagueNum, int group);

}
