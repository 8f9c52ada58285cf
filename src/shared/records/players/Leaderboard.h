// The rankings of players: by trophies, and of the rated queues. Lists are best first.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

// RANKED has a title but no record of its own below.
DESCRIBED_ENUM(UserLeaderboardMode, TROPHIES, COMPETITIVE_1V1, COMPETITIVE_2V2, RANKED)

std::string GetText(UserLeaderboardMode mode);

// A row carries all it shows, so a list can be drawn without loading each player.
struct LeaderboardUser {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin;
    int trophies = 0;
    // The id of a league as text, while the rated rankings use a number.
    std::string league;
};
DESCRIBE(LeaderboardUser, id, displayName, clubName, country, playerIcon, skin, trophies, league)

struct Leaderboard {
    int season = 0;
    // The order is the ranking: a row has no place field, so sorting or filtering the list loses
    // the places.
    std::vector<LeaderboardUser> users;
};
DESCRIBE(Leaderboard, season, users)

struct Competitive1v1LeaderboardUser {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin;
    // Takes the part that trophies play in LeaderboardUser.
    int elo = 0;
    int leagueNum = 0;
};
DESCRIBE(Competitive1v1LeaderboardUser, id, displayName, clubName, country, playerIcon, skin, elo, leagueNum)

struct Competitive1v1Leaderboard {
    // Each ranking carries the season it belongs to.
    int season = 0;
    std::vector<Competitive1v1LeaderboardUser> users;
};
DESCRIBE(Competitive1v1Leaderboard, season, users)

struct Competitive1v1LeaderboardData {
    // Wraps the ranking one level deeper, so the JSON has to hold it under "leaderboard".
    Competitive1v1Leaderboard leaderboard;
};
DESCRIBE(Competitive1v1LeaderboardData, leaderboard)

struct Competitive2v2LeaderboardTeamUser {
    // Identifies the user; the id of the team is a separate one.
    std::string id;
    std::string displayName, clubName;
    Country country{};
    // No rating follows here, because the two players share that of their team.
    std::string playerIcon, skin;
};
DESCRIBE(Competitive2v2LeaderboardTeamUser, id, displayName, clubName, country, playerIcon, skin)

struct Competitive2v2LeaderboardTeam {
    std::string id;
    // The list itself doesn't enforce two members, so check its size before indexing.
    std::vector<Competitive2v2LeaderboardTeamUser> users;
    // Belongs to the team as a whole.
    int elo = 0;
    int leagueNum = 0;
};
DESCRIBE(Competitive2v2LeaderboardTeam, id, users, elo, leagueNum)

struct Competitive2v2Leaderboard {
    int season = 0;
    // Rows are teams, so a player's place is that of the team whose users include them.
    std::vector<Competitive2v2LeaderboardTeam> teams;
};
DESCRIBE(Competitive2v2Leaderboard, season, teams)

struct Competitive2v2LeaderboardData {
    // The same wrapping as for the duels of single players.
    Competitive2v2Leaderboard leaderboard;
};
DESCRIBE(Competitive2v2LeaderboardData, leaderboard)

}
