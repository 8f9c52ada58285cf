// Fills a bar step after step, and celebrates each: levels, and the steps of a pass.
#pragma once

#include <functional>

#include "src/client/animation/AnimController.h"
#include "src/client/ui/rewards/NumericValueAnimator.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

struct StepBar {
    Ref<AnimController> animController;  // "Show" celebrates a new step
    Ref<Label> stepLabel;
    Ref<NumericValueAnimator> animator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
    std::function<int(int step)> getNeeded;  // to the next step; 0 when there is none
};

Routine FillSteps(StepBar bar, int fromStep, int fromValue, int toStep, int toValue);

}
