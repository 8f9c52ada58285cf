// How far a player has come in a season pass: the step, and the tokens on the way to the next one.
#pragma once

#include "src/client/ui/rewards/FillSteps.h"

namespace Brastel {

struct Pass;

class PassBar final : public Component {
public:
    void SetValue(const Pass& pass, int step, int tokens);
    // Fills step after step. The routine ends with it.
    RoutineHandle Animate(const Pass& pass, int fromStep, int fromTokens, int toStep, int toTokens);

private:
    DESCRIBED_PRIVATELY(PassBar)

    Ref<AnimController> stepAnimController;  // "Show" celebrates a new step
    Ref<Label> stepLabel;
    Ref<NumericValueAnimator> tokenAnimator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
};
DESCRIBE(PassBar, stepAnimController, stepLabel, tokenAnimator, valueChangeAudioPreset)

}
