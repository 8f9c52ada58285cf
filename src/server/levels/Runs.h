// Runs that are kept: their places in the rankings, and what goes with them.
#pragma once

#include <chrono>
#include <exception>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "src/server/levels/Levels.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

class Server;

// The replay of a new run, as it was read on another thread, and how far it has been compared since.
struct SentReplay {
    Bytes packed;  // as it is stored; empty when there is none
    std::exception_ptr problem = nullptr;
    ReplayHead head = {};
    int64_t finish = 0;  // when it says to have reached it

    struct Comparison {
        Bytes replay;                    // unpacked
        std::set<std::string> compared;  // files of others
        bool isCopied = false;
    };
    std::shared_ptr<Comparison> comparison = std::make_shared<Comparison>();
};
SentReplay ReadSentReplay(const Server& server, Bytes packed);

// Refuses what can't be an honest run, as far as that shows without playing it again: a time that nobody
// reaches, a replay of another length or without the finish, one that another player has sent before. Throws
// a Postponed while there are replays with which it must still be compared.
void RequireHonestRun(
    Server& server, const KnownLevel& level, const std::string& userId, int64_t time,
    const SentReplay& replay);

// A new best run that the validation service looks at before it counts.
struct RunToCheck {
    std::string userId;
    Run run;                   // its id, level and time
    Bytes replay;              // packed
    bool isOfTheGame = false;  // nobody can have made its level slow
    std::optional<std::chrono::steady_clock::time_point> latest = std::nullopt;  // since it waits
    std::optional<RunState> state = std::nullopt;                                // what came out
};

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
// All that were run there, in whatever way, but only so many of them. Whether none is left.
bool DeleteRuns(Server& server, const std::string& levelId, int levelVersion, int& most);
bool HasRunOfOthers(Server& server, const std::string& levelId, int levelVersion, const std::string& userId);

// A recorded run, that others race against: the file that holds its stream, and the end of both.
inline std::string RecordedRunFile(const std::string& runId) { return "runs/" + runId; }
void RemoveBotRun(Server& server, const std::string& runId);

void RemoveTeamSurvivalRun(Server& server, const std::string& raceId);

// The record of a match, with the runs that were kept for it alone.
void RemoveRace(Server& server, const std::string& raceId);

// The player's run that stands in the list of all time, or of a season. Null without one.
const Run* FindBestRun(
    Server& server, const std::string& userId, const std::string& levelId, int levelVersion, int season = 0);

}
