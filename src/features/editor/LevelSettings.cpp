/*
 * Takes a snapshot of a level's settings and later writes one side of a change back. Two tables
 * pair each setting with the field it comes from, one for the record in the own list and one for
 * the level itself, and capturing and restoring both walk them. So a new setting needs a line in
 * one of the tables, or it is compared with the others but neither captured nor restored.
 * Restoring also asks the local run list whether the author's run still exists.
 */
#include "src/features/editor/LevelSettings.h"

#include <algorithm>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"

namespace Brastel {

namespace {

// Each setting with the field that holds it.
template <class Visit>
void ForLocalLevel(Visit&& visit) {
    // The pairs differ in type, so a visitor has to be generic, taking both member pointers as
    // auto.
    visit(&LevelSettings::name, &LocalLevel::name);
    visit(&LevelSettings::authorTime, &LocalLevel::authorTime);
    visit(&LevelSettings::authorLapTimes, &LocalLevel::authorLapTimes);
    visit(&LevelSettings::authorRunId, &LocalLevel::authorRunId);
    visit(&LevelSettings::silverMedalTime, &LocalLevel::silverMedalTime);
    visit(&LevelSettings::goldMedalTime, &LocalLevel::goldMedalTime);
    visit(&LevelSettings::laps, &LocalLevel::laps);
    visit(&LevelSettings::privateLevel, &LocalLevel::privateLevel);
}

template <class Visit>
void ForLevelData(Visit&& visit) {
    visit(&LevelSettings::centerCamera, &LevelData::centerCamera);
    visit(&LevelSettings::theme, &LevelData::theme);
    visit(&LevelSettings::customBackgroundColor, &LevelData::customBackgroundColor);
    visit(&LevelSettings::customTerrainFillMode, &LevelData::customTerrainFillMode);
    visit(&LevelSettings::customTerrainPatternId, &LevelData::customTerrainPatternId);
    visit(&LevelSettings::customTerrainPatternTiling, &LevelData::customTerrainPatternTiling);
    visit(&LevelSettings::customTerrainPatternOffset, &LevelData::customTerrainPatternOffset);
    visit(&LevelSettings::customTerrainColor, &LevelData::customTerrainColor);
    visit(&LevelSettings::customTerrainSecondaryColor, &LevelData::customTerrainSecondaryColor);
    visit(&LevelSettings::customTerrainBlendMode, &LevelData::customTerrainBlendMode);
    visit(&LevelSettings::customTerrainBorderColor, &LevelData::customTerrainBorderColor);
    visit(&LevelSettings::customTerrainBorderThickness, &LevelData::customTerrainBorderThickness);
    visit(&LevelSettings::customTerrainCornerRadius, &LevelData::customTerrainCornerRadius);
    visit(&LevelSettings::customTerrainRoundReflexAngles, &LevelData::customTerrainRoundReflexAngles);
    visit(&LevelSettings::customTerrainRoundCollider, &LevelData::customTerrainRoundCollider);
    visit(&LevelSettings::customTerrainFriction, &LevelData::customTerrainFriction);
    visit(&LevelSettings::defaultMusic, &LevelData::defaultMusic);
    visit(&LevelSettings::musicIds, &LevelData::musicIds);
    visit(&LevelSettings::allowDirectionChange, &LevelData::allowDirectionChange);
    visit(&LevelSettings::disableReplays, &LevelData::disableReplays);
    visit(&LevelSettings::disableRevivePads, &LevelData::disableRevivePads);
    visit(&LevelSettings::disableStartAnimation, &LevelData::disableStartAnimation);
    visit(&LevelSettings::gravity, &LevelData::gravity);
}

// Searches the level's editor runs one by one; with an empty list the answer is false.
bool HasRun(const std::string& levelId, const std::string& runId) {
    const auto& runs = LocalData::Instance().GetEditorRunList(levelId).localRuns;
    return std::ranges::any_of(runs, [&](const auto& run) { return run->id == runId; });
}

}

LevelSettings::LevelSettings(const LocalLevel& localLevel, const LevelData& levelData) {
    ForLocalLevel([&](auto setting, auto field) { this->*setting = localLevel.*field; });
    ForLevelData([&](auto setting, auto field) { this->*setting = levelData.*field; });
}

// The comparison is between the two snapshots, not with the level's present value. With gravity
// changed and the theme equal in both, gravity is written and a theme set since then is left
// alone.
void LevelSettings::Restore(const LevelSettings& other, LocalLevel& localLevel, LevelData& levelData) const {
    RestoreLocalLevel(other, localLevel);
    ForLevelData([&](auto setting, auto field) {
        if (!(this->*setting == other.*setting)) levelData.*field = this->*setting;
    });
}

// Runs are looked up under the id of the record that is written to, as a snapshot holds none. An
// empty run id means no run and can always come back.
void LevelSettings::RestoreLocalLevel(const LevelSettings& other, LocalLevel& localLevel) const {
    // The times are those of the run: without it they stay as well.
    const bool isRunGone =
        authorRunId != other.authorRunId && !authorRunId.empty() && !HasRun(localLevel.id, authorRunId);
    LevelSettings restored = *this;
    // Taking over the other side's three values makes them equal in the loop below, which then
    // skips them. If this side has run "a" with 5000 and the other "b" with 4000, and "a" is
    // deleted, the level keeps the run and times it has now, while a changed name or medal time is
    // still restored.
    if (isRunGone) {
        restored.authorRunId = other.authorRunId;
        restored.authorTime = other.authorTime;
        restored.authorLapTimes = other.authorLapTimes;
    }
    ForLocalLevel([&](auto setting, auto field) {
        if (!(restored.*setting == other.*setting)) localLevel.*field = restored.*setting;
    });
}

}
