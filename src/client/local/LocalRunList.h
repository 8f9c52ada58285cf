// The runs that were recorded on one version of a level, or while testing an own level.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/Describe.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

class LocalFile;

struct LocalRunList {
    int32_t version = 4;
    std::string levelId;
    int32_t levelVersion = 0;
    RecordList<LocalRun> localRuns;  // finished ones, the oldest first
    RecordList<LocalRun> unfinishedLocalRuns;
    RecordList<LocalRun> localTeamSurvivalRuns;
    // The best times known, of this device or from the backend.
    std::optional<RunTimeData> bestRun, bestTeamSurvivalRun;

    // As the list of an own level in the editor, or of a level version. A failure is shown to the player.
    void Save(bool editor) const;
    static LocalFile GetFile(const std::string& levelId, int32_t levelVersion);
    static LocalFile GetEditorFile(const std::string& levelId);

    // Names the replays where they lie now, as the folder may have been copied or moved since the list was
    // saved.
    void FindReplays(bool editor);

    // The fastest finished run of a race, or of all when no id is given; the first of equal ones, or null.
    std::shared_ptr<LocalRun> GetBestRaceLocalRun(const std::string& raceId = "") const;
};
DESCRIBE(
    LocalRunList, version, levelId, levelVersion, localRuns, unfinishedLocalRuns, localTeamSurvivalRuns,
    bestRun, bestTeamSurvivalRun)

void DeleteReplay(const LocalRun& run);  // for a run that goes; one that can't be deleted is told to the log

}
