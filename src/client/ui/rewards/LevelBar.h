// A level and the experience on the way to the next one. It fills level after level.
#pragma once

#include "src/client/animation/AnimController.h"
#include "src/client/ui/rewards/NumericValueAnimator.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class LevelBar final : public Component {
public:
    static constexpr float STEP_DURATION = 0.5f;  // seconds for a whole level

    void SetValue(int32_t level, int32_t xp);
    RoutineHandle Animate(int32_t fromLevel, int32_t fromXp, int32_t toLevel, int32_t toXp);

private:
    DESCRIBED_PRIVATELY(LevelBar)
    int32_t NextLevelXp(int32_t level) const;
    Routine Fill(int32_t fromLevel, int32_t fromXp, int32_t toLevel, int32_t toXp);

    Ref<AnimController> levelAnimController;  // "Show" celebrates a new level
    Ref<Label> levelLabel;
    Ref<NumericValueAnimator> xpAnimator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
    bool scienceLevel = false;  // of the laboratory instead of the player
};
DESCRIBE(LevelBar, levelAnimController, levelLabel, xpAnimator, valueChangeAudioPreset, scienceLevel)

}
