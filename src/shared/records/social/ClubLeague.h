// The club league and the rankings of clubs.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

DESCRIBED_ENUM(ClubLeagueSeasonState, NOT_STARTED, STARTING, RUNNING, ENDING, ENDED)

struct ClubLeagueLevel {
    std::string id;
    int version = 0;
    std::string name, thumbnail;
    std::string authorId, authorDisplayName;
};
DESCRIBE(ClubLeagueLevel, id, version, name, thumbnail, authorId, authorDisplayName)

struct ClubLeagueSeason {
    int season = 0;
    DateTime startDate, endDate;
    ClubLeagueSeasonState state{};
    // By league number: for each final rank in a group, best first, the league that the club plays in next.
    OrderedMap<int, std::vector<int>> promotionTable;
    std::vector<ClubLeagueLevel> levels;
};
DESCRIBE(ClubLeagueSeason, season, startDate, endDate, state, promotionTable, levels)
JSON_COMPILED_ONCE(ClubLeagueSeason)

struct ClubLeaderboardClub {
    std::string id, name, clubIcon;
    Country country{};
    int memberCount = 0;
    int trophies = 0;
    int leagueNum = 0;
};
DESCRIBE(ClubLeaderboardClub, id, name, clubIcon, country, memberCount, trophies, leagueNum)

struct ClubLeaderboard {
    int season = 0;
    std::vector<ClubLeaderboardClub> clubs;  // best first
};
DESCRIBE(ClubLeaderboard, season, clubs)

struct ClubLeaderboardData {
    ClubLeaderboard leaderboard;
    std::vector<ClubLeaderboardClub> prevWinners;
};
DESCRIBE(ClubLeaderboardData, leaderboard, prevWinners)

struct ClubLeagueLeaderboardData {
    ClubLeaderboard leaderboard;
};
DESCRIBE(ClubLeagueLeaderboardData, leaderboard)

// Everything that the club screen shows about the player's own club.
struct ClubData {
    Club club;
    std::vector<User> members;
    std::vector<UserClubRequest> userClubRequests;
    std::vector<User> requestingUsers;
    std::vector<UserClubInvitation> userClubInvitations;
    std::vector<User> invitedUsers;
    std::vector<UserClubMaterialRequest> activeMaterialRequests;
    ClubLeagueSeason clubLeagueSeason;
    std::vector<Club> clubLeagueClubs;  // the others in its group
    bool canParticipateInClubLeague = false;

    std::vector<Club> GetLeagueClubs() const;  // all of the group, the own one first
};
DESCRIBE(
    ClubData, club, members, userClubRequests, requestingUsers, userClubInvitations, invitedUsers,
    activeMaterialRequests, clubLeagueSeason, clubLeagueClubs, canParticipateInClubLeague)
JSON_COMPILED_ONCE(ClubData)

}
