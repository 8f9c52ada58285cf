/*
 * Finds the runs to compare with in the local lists, and lets a faster one from the servers
 * replace the local best. Find and Fetch use the same two fields of the run list, so after the
 * callback of Fetch a call of Find gives the newer state. Both kinds of run share one lambda in
 * Fetch, which is told by a pointer to member which field to update.
 */
#include "src/client/session/levels/BestRuns.h"

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel::BestRuns {

std::optional<RunTimeData> Find(const std::string& levelId, int32_t levelVersion, bool teamSurvival) {
    const LocalRunList& runs = LocalData::Instance().GetLocalRunList(levelId, levelVersion);
    return teamSurvival ? runs.bestTeamSurvivalRun : runs.bestRun;
}

std::optional<RunTimeData> FindAuthorRun(const std::string& levelId, const std::string& courseHash) {
    const auto& levels = LocalData::Instance().GetLocalLevelList().localLevels;
    const auto* level = FindBy(levels, &LocalLevel::id, levelId);
    // An unknown level ends here. One without an author's run doesn't count as outdated and gives
    // an empty result below.
    if (!level || AuthorRuns::IsOutdated(**level, courseHash)) return {};
    const std::shared_ptr<LocalRun> run = AuthorRuns::Find(**level);
    return run ? std::optional(RunTimeData(*run)) : std::nullopt;
}

void Fetch(
    const std::string& levelId, int32_t levelVersion, bool teamSurvival, std::function<void()> callback) {
    // Remembers the context in which the question was asked, as the answer may come in another
    // one.
    auto take = [=, contextId = Context::Instance()->id](
                    const auto& run, std::optional<RunTimeData> LocalRunList::* best) {
        Log::Info(
            "fetch global " + std::string(teamSurvival ? "team survival run " : "run ") +
            (run ? ToJson(*run).ToString() : "null"));
        if (!run) return;
        LocalRunList& runs = LocalData::Instance().GetLocalRunList(levelId, levelVersion);
        // Only a shorter time replaces the local one: against 61200, a run of 61000 is taken and
        // another of 61200 is not. An empty field takes whatever comes.
        if (!(runs.*best) || run->time < (runs.*best)->time) {
            runs.*best = RunTimeData(*run);
            runs.Save(false);
        }
        // The best run is saved above in either case; a change of context only holds back the
        // callback.
        if (Context::Instance()->id == contextId) callback();
    };
    DataController& data = Session();
    if (teamSurvival) {
        data.FetchGlobalUserTeamSurvivalRun(levelId, levelVersion, [=](RunServiceResult result, auto run) {
            if (result == RunServiceResult::SUCCESS) take(run, &LocalRunList::bestTeamSurvivalRun);
        });
    } else {
        data.FetchGlobalUserRun(levelId, levelVersion, [=](RunServiceResult result, auto run) {
            if (result == RunServiceResult::SUCCESS) take(run, &LocalRunList::bestRun);
        });
    }
}

}
