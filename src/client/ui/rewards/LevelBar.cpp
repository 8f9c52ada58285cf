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
    return Run(Fill(fromLevel, fromXp, toLevel, toXp));
}

Routine LevelBar::Fill(int32_t fromLevel, int32_t fromXp, int32_t toLevel, int32_t toXp) {
    for (int32_t level = fromLevel; level <= toLevel; ++level) {
        levelLabel->SetText(std::to_string(level));
        const int32_t max = NextLevelXp(level);
        const int32_t start = level == fromLevel ? fromXp : 0, end = level == toLevel ? toXp : max;
        const float duration = max < 1 ? STEP_DURATION : float(end - start) / float(max) * STEP_DURATION;
        const RoutineHandle counting =
            xpAnimator->Animate(start, end, 0, max, valueChangeAudioPreset, duration);
        co_await counting;
        if (level == toLevel) break;
        levelLabel->SetText(std::to_string(level + 1));
        levelAnimController->PlayAnimation("Show");
        while (levelAnimController && levelAnimController->IsPlaying()) co_await NextFrame();
    }
}

}
