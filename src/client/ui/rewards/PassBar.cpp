/*
 * Shows a step number and the tokens gathered towards the next step. SetValue writes both at once,
 * while Animate hands the same widgets to the FillSteps routine; both take the goal of a step from
 * NeededTokens.
 */
#include "src/client/ui/rewards/PassBar.h"

#include "src/shared/records/economy/Pass.h"

namespace Brastel {

REGISTER_COMPONENT(PassBar)

namespace {

// To the next step; 0 at the last one, where tokens are only collected.
int NeededTokens(const Pass& pass, int step) {
    return step < pass.LastStep() ? pass.steps[size_t(step) + 1].tokens : 0;
}

}

void PassBar::SetValue(const Pass& pass, int step, int tokens) {
    stepLabel->SetText(std::to_string(step));
    tokenAnimator->SetValue(tokens, 0, NeededTokens(pass, step));
}

RoutineHandle PassBar::Animate(const Pass& pass, int fromStep, int fromTokens, int toStep, int toTokens) {
    // The callback keeps `pass` by reference, so the pass must outlive the routine.
    return Run(FillSteps(
        {stepAnimController, stepLabel, tokenAnimator, valueChangeAudioPreset,
         [&pass](int step) { return NeededTokens(pass, step); }},
        fromStep, fromTokens, toStep, toTokens));
}

}
