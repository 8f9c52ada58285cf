// Runs that are kept: their places in the rankings, and what goes with them.
#pragma once

#include <string>

#include "src/server/store/LevelCollections.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

class Server;
struct KnownLevel;

// Refuses what can't be an honest run, as far as that shows without playing it again: a time that nobody
// reaches, a replay of another length, one that another player has sent before.
void RequireHonestRun(
    Server& server, const KnownLevel& level, const std::string& userId, int64_t time, ByteSpan replay);

// The level of the day pays for as long as runs on it may go on.
bool IsDaily(Server& server, const std::string& levelId, DateTime date);

struct PaidMedals {
    std::vector<Reward> rewards;
    MedalType medal{};  // the best that was paid
};
// Every medal up to that one which the level hasn't paid the player before, in whatever version.
PaidMedals PayMedals(
    Server& server, const std::string& userId, const KnownLevel& level, MedalType reached, DateTime date);

// With its replay, its places and what it counted for.
void DeleteRun(Server& server, const std::string& runId);
void DeleteRuns(Server& server, const std::string& levelId, int levelVersion);
bool HasRunOfOthers(Server& server, const std::string& levelId, int levelVersion, const std::string& userId);

// A recorded run, that others race against: the file that holds its stream, and the end of both.
inline std::string RecordedRunFile(const std::string& runId) { return "runs/" + runId; }
void RemoveBotRun(Server& server, const std::string& runId);

void RemoveTeamSurvivalRun(Server& server, const std::string& raceId);

// The player's run that stands in the list of all time, or of a season. Null without one.
const Run* FindBestRun(
    Server& server, const std::string& userId, const std::string& levelId, int levelVersion, int season = 0);

}
