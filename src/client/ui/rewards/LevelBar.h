// A level and the experience on the way to the next one. It fills level after level.
#pragma once

#include "src/client/ui/rewards/FillSteps.h"

namespace Brastel {

class LevelBar final : public Component {
public:
    void SetValue(int32_t level, int32_t xp);
    RoutineHandle Animate(int32_t fromLevel, int32_t fromXp, int32_t toLevel, int32_t toXp);

private:
    DESCRIBED_PRIVATELY(LevelBar)
    int32_t NextLevelXp(int32_t level) const;

    Ref<AnimController> levelAnimController;  // "Show" celebrates a new level
    Ref<Label> levelLabel;
    Ref<NumericValueAnimator> xpAnimator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
    bool scienceLevel = false;  // of the laboratory instead of the player
};
DESCRIBE(LevelBar, levelAnimController, levelLabel, xpAnimator, valueChangeAudioPreset, scienceLevel)

}
