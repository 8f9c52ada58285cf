/*
 * Finds the files of run lists and the replays that belong to them. Played runs are filed by level
 * and version, editor runs by level alone, so the editor flag of Save and FindReplays must match
 * the file that the list came from. FindReplays works the paths out again from the ids.
 */
#include "src/client/local/LocalRunList.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "src/client/local/LocalFile.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

// LocalFile holds only a reference to its kind, so this must outlive the files made from it.
static constexpr LocalFileKind KIND{"runList", "local level run list", "R", 3, 4};

LocalFile LocalRunList::GetFile(const std::string& levelId, int32_t levelVersion) {
    return {KIND, ReplayFolders::GetLocalFolderPath(), levelId, "-" + std::to_string(levelVersion)};
}

LocalFile LocalRunList::GetEditorFile(const std::string& levelId) {
    return {KIND, ReplayFolders::GetEditorFolderPath(), levelId};
}

void LocalRunList::Save(bool editor) const {
    (editor ? GetEditorFile(levelId) : GetFile(levelId, levelVersion)).SaveOrTell(ToJson(*this));
}

void LocalRunList::FindReplays(bool editor) {
    for (const RecordList<LocalRun>* runs : {&localRuns, &unfinishedLocalRuns, &localTeamSurvivalRuns}) {
        for (const std::shared_ptr<LocalRun>& run : *runs) {
            if (run->replayPath.empty()) continue;
            if (!Files::IsPlainFileName(run->id)) {
                // The id would become part of a path; the run stays, only without a replay.
                run->replayPath.clear();
            } else {
                run->replayPath = editor ? ReplayFolders::GetEditorFilePath(levelId, run->id)
                                         : ReplayFolders::GetLocalFilePath(levelId, levelVersion, run->id);
            }
        }
    }
}

std::shared_ptr<LocalRun> LocalRunList::GetBestRaceLocalRun(const std::string& raceId) const {
    std::shared_ptr<LocalRun> best;
    for (const std::shared_ptr<LocalRun>& run : localRuns) {
        if (!raceId.empty() && run->raceId != raceId) continue;
        // With times 12, 10 and 10 the second run wins, as an equal time doesn't replace an
        // earlier entry. The result is null when no run fits.
        if (!best || run->time < best->time) best = run;
    }
    return best;
}

void DeleteReplay(const LocalRun& run) {
    if (run.replayPath.empty()) return;
    try {
        Files::Delete(run.replayPath);
    } catch (...) {
        Log::Error("a replay can't be deleted: " + Log::CurrentException());
    }
}

}
