/*
 * Shows a level and its experience, at once through SetValue or gradually through FillSteps. Both
 * ask NextLevelXp for the maximum, so scienceLevel switches them together.
 */
#include "src/client/ui/rewards/LevelBar.h"

#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(LevelBar)

int32_t LevelBar::NextLevelXp(int32_t level) const {
    return scienceLevel ? Constants::GetNextScienceLevelXp(level) : Constants::GetNextLevelXp(level);
}

void LevelBar::SetValue(int32_t level, int32_t xp) {
    levelLabel->SetText(std::to_string(level));
    xpAnimator->SetValue(xp, 0, NextLevelXp(level));
}

RoutineHandle LevelBar::Animate(int32_t fromLevel, int32_t fromXp, int32_t toLevel, int32_t toXp) {
    // The braces fill StepBar by position, so they must follow the order of its fields.
    return Run(FillSteps(
        {levelAnimController, levelLabel, xpAnimator, valueChangeAudioPreset,
         [this](int level) { return NextLevelXp(level); }},
        fromLevel, fromXp, toLevel, toXp));
}

}
