// Runs that the backend keeps: the entries of leaderboards, and recorded runs that play as bots.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

struct User;

DESCRIBED_ENUM(RunState, NOT_VALIDATED, VALID, INVALID, VALIDATION_ERROR)

// The runner as the run was stored.
struct RunUser {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
};
DESCRIBE(
    RunUser, id, displayName, clubName, country, playerIcon, skin, gliderSkin, hookSkin, trail,
    secondaryTrail)

struct Run {
    std::string id;
    RunUser user;
    std::string levelId;
    int levelVersion = 0;
    bool global = false;  // the player's entry in the list of all time
    int season = 0;       // or in that of a season
    std::string raceId;
    int clubLeagueSeason = 0, clubLeagueNum = 0, clubLeagueGroup = 0;
    std::string clubLeagueClubId, clubLeagueClubName;
    Country country{};
    RunState state{};
    bool shadowRun = false;  // hidden by moderators
    std::optional<DateTime> shadowDate;
    int64_t time = 0;  // milliseconds
    std::vector<int64_t> lapTimes;
    DateTime date;

    bool IsUserInfoOutdated(const User& current) const;
    void UpdateUserInfo(const User& current);
};
DESCRIBE(
    Run, id, user, levelId, levelVersion, global, season, raceId, clubLeagueSeason, clubLeagueNum,
    clubLeagueGroup, clubLeagueClubId, clubLeagueClubName, country, state, shadowRun, shadowDate, time,
    lapTimes, date)
JSON_COMPILED_ONCE(Run)

struct RunLeaderboardData {
    std::vector<Run> runs;
    int position = 0;  // the player's own
};
DESCRIBE(RunLeaderboardData, runs, position)

struct TeamSurvivalRunUser {
    int playerId = 0;
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
};
DESCRIBE(
    TeamSurvivalRunUser, playerId, id, displayName, clubName, country, playerIcon, skin, gliderSkin, hookSkin,
    trail, secondaryTrail)

struct TeamSurvivalRun {
    std::string id;
    std::vector<std::string> userIds;
    std::vector<TeamSurvivalRunUser> users;
    std::string levelId;
    int levelVersion = 0;
    std::string tag;  // of the event's leaderboard
    int64_t time = 0, serverTime = 0;
    DateTime date;

    // The id of one player's replay.
    static std::string GetReplayId(const std::string& runId, int playerId);
    int GetPosition(const std::vector<TeamSurvivalRun>* leaderboard) const;
};
DESCRIBE(TeamSurvivalRun, id, userIds, users, levelId, levelVersion, tag, time, serverTime, date)

DESCRIBED_ENUM(BotRunDifficulty, EASY, MEDIUM, HARD)

std::string GetText(BotRunDifficulty difficulty);

struct BotRun {
    static constexpr int GROUP_SIZE = 500;

    std::string id, userId;
    std::string levelId;
    int levelVersion = 0;
    double duration = 0;
    BotRunDifficulty difficulty{};
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
    DateTime date;

    int64_t GetTimeCategory() const;  // the time, rounded down to its group
};
DESCRIBE(BotRun, id, userId, levelId, levelVersion, duration, difficulty, time, lapTimes, date)

}
