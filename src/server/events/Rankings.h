// The first hundred of each ranking, and how they are kept when a season ends.
#pragma once

#include <string>

#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

class Server;

// `scope` is that of the list: a season, with or without a country.
Leaderboard ListPlayers(Server& server, int season, const std::string& scope);
Competitive1v1Leaderboard ListDuelists(Server& server, int season);
Competitive2v2Leaderboard ListTeams(Server& server, int season);
ClubLeaderboard ListClubs(Server& server, int season, const char* list, const std::string& scope);

std::string FinalListId(std::string_view kind, int season);  // players, duelists, teams, clubs
// Keeps all four as they stand, and gives the best their badges.
void EndRankings(Server& server, int season);

}
