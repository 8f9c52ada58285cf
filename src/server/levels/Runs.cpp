#include "src/server/levels/Runs.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"

namespace Brastel {

namespace {

std::vector<std::string> GetRunsOf(Server& server, const std::string& userId, const std::string& levelId,
                                   int levelVersion) {
    return server.store.List("runs.user", {.scope = userId + "." + LevelVersion(levelId, levelVersion)});
}

}

void DeleteRun(Server& server, const std::string& runId) {
    const Run* found = server.store.Find<Run>(runId);
    if (!found) return;
    const Run run = *found;
    server.store.RemoveFile(ReplayFile(run.levelId, run.levelVersion, runId));
    server.store.Remove<Run>(runId);
    if (run.global) RemoveRankedResult(server, run);
}

void DeleteRuns(Server& server, const std::string& levelId, int levelVersion) {
    const std::string level = LevelVersion(levelId, levelVersion);
    for (const std::string& id : server.store.List("runs.level", {.scope = level})) DeleteRun(server, id);
    for (const char* tag :
         {"event", "team_1", "team_2", "team_3", "team_4", "team_5", "team_6", "team_7", "team_8"}) {
        for (const std::string& id : server.store.List("teamSurvivalRuns", {.scope = level + "." + tag})) {
            RemoveTeamSurvivalRun(server, id);
        }
    }
}

bool HasRunOfOthers(Server& server, const std::string& levelId, int levelVersion, const std::string& userId) {
    const std::vector<std::string> ids =
        server.store.List("runs.level", {.scope = LevelVersion(levelId, levelVersion)});
    return std::ranges::any_of(
        ids, [&](const std::string& id) { return server.store.Get<Run>(id).user.id != userId; });
}

void RemoveBotRun(Server& server, const std::string& runId) {
    const BotRun* run = server.store.Find<BotRun>(runId);
    if (!run) return;
    server.store.RemoveFile(RecordedRunFile(runId));
    server.store.RemoveFile(ReplayFile(run->levelId, run->levelVersion, runId));
    server.store.Remove<BotRun>(runId);
}

void RemoveTeamSurvivalRun(Server& server, const std::string& raceId) {
    const TeamSurvivalRun* run = server.store.Find<TeamSurvivalRun>(raceId);
    if (!run) return;
    for (const TeamSurvivalRunUser& user : run->users) {
        const std::string replay = TeamSurvivalRun::GetReplayId(raceId, user.playerId);
        server.store.RemoveFile(ReplayFile(run->levelId, run->levelVersion, replay));
    }
    server.store.Remove<TeamSurvivalRun>(raceId);
}

const Run* FindBestRun(Server& server, const std::string& userId, const std::string& levelId,
                       int levelVersion, int season) {
    for (const std::string& id : GetRunsOf(server, userId, levelId, levelVersion)) {
        const Run& run = server.store.Get<Run>(id);
        if (season > 0 ? run.season == season : run.global) return &run;
    }
    return nullptr;
}

}
