/*
 * Ties an own level to the run that sets its author's time. The level stores the run's id and
 * copies of its times, while the run itself is looked up in the level's editor runs at each call.
 * Set changes the level's record and leaves saving to the caller; Adopt changes the runs and saves
 * their list.
 */
#include "src/client/session/levels/AuthorRuns.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel::AuthorRuns {

namespace {

// A share of the author's time, in whole tenths of a second.
int64_t MedalTime(int64_t authorTime, float factor) {
    // With an author's time of 12345 and a factor of 1.2 this is 148.14, rounded to 148, so 14800.
    return int64_t(RoundHalfEven(float(authorTime) * factor / 100)) * 100;
}

}

std::shared_ptr<LocalRun> Find(const LocalLevel& level) {
    if (level.authorRunId.empty()) return nullptr;
    const auto& runs = LocalData::Instance().GetEditorRunList(level.id).localRuns;
    const auto* run = FindBy(runs, &LocalRun::id, level.authorRunId);
    return run ? *run : nullptr;
}

bool IsOutdated(const LocalLevel& level, const std::string& courseHash) {
    const std::shared_ptr<LocalRun> run = Find(level);
    // A run without a hash can't be compared and doesn't count as outdated.
    return run && !run->courseHash.empty() && !IsSameCourse(run->courseHash, courseHash);
}

bool IsUnrecorded(const LocalLevel& level, const LevelData& data) {
    const std::shared_ptr<LocalRun> run = Find(level);
    return run && run->replayPath.empty() && !data.disableReplays;
}

void Set(LocalLevel& level, const LocalRun* run) {
    // Has to come before the new time is written: medals equal to those made from the old time
    // follow the new one, others stay. With 10000 as the old time, 12000 and 11000 follow.
    LevelTimes made = level;
    SetMedalTimes(made);
    const bool areMade =
        made.silverMedalTime == level.silverMedalTime && made.goldMedalTime == level.goldMedalTime;
    level.authorRunId = run ? run->id : "";
    level.authorTime = run ? run->time : 0;
    const LapTimes none;
    level.authorLapTimes.ShareWith(run ? run->lapTimes : none);
    if (areMade) SetMedalTimes(level);
}

void SetMedalTimes(LevelTimes& level) {
    level.silverMedalTime = MedalTime(level.authorTime, 1.2f);
    level.goldMedalTime = MedalTime(level.authorTime, 1.1f);
}

void Adopt(const LocalLevel& level, const LevelData& data) {
    LocalRunList& list = LocalData::Instance().GetEditorRunList(level.id);
    const RecordList<LocalRun>& runs = list.localRuns;
    const auto isFormer = [&](const auto& run) { return IsFormerCourseHash(run->courseHash, data); };
    std::vector<std::string> known;
    if (std::ranges::any_of(runs, isFormer)) known = GetFormerCourseHashes(data);
    const auto belongs = [&](const auto& run) {
        // Without a hash only the author's run is taken; other such runs stay as they are.
        return run->courseHash.empty() ? run->id == level.authorRunId : Contains(known, run->courseHash);
    };
    if (std::ranges::none_of(runs, belongs)) return;

    const std::string courseHash = GetCourseHash(data);
    for (const auto& run : runs) {
        if (belongs(run)) run->courseHash = courseHash;
    }
    list.Save(true);
}

}
