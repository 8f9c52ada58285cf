/*
 * Shows a pass step with its tokens, either at once or as a run from one state to another. Fill
 * plays the steps one after another, waiting for the count and then for the step animation before
 * it goes on.
 */
#include "src/features/passes/PassBar.h"

#include "src/shared/records/Pass.h"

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
    // Fill keeps this pointer across its waits, so the pass must outlive the animation.
    return Run(Fill(&pass, fromStep, fromTokens, toStep, toTokens));
}

Routine PassBar::Fill(const Pass* pass, int fromStep, int fromTokens, int toStep, int toTokens) {
    for (int step = fromStep; step <= toStep; ++step) {
        stepLabel->SetText(std::to_string(step));
        const int needed = NeededTokens(*pass, step);
        // From step 2 with 30 tokens to step 4 with 10, step 2 counts from 30 to its full need,
        // step 3 from 0 to full, step 4 from 0 to 10. If step 2 needs 100, it takes 70/100 of
        // STEP_DURATION.
        const int start = step == fromStep ? fromTokens : 0, end = step == toStep ? toTokens : needed;
        const float duration =
            needed < 1 ? STEP_DURATION : float(end - start) / float(needed) * STEP_DURATION;
        const RoutineHandle counting =
            tokenAnimator->Animate(start, end, 0, needed, valueChangeAudioPreset, duration);
        co_await counting;
        if (step == toStep) break;
        stepLabel->SetText(std::to_string(step + 1));
        stepAnimController->PlayAnimation("Show");
        while (stepAnimController && stepAnimController->IsPlaying()) co_await NextFrame();
    }
}

}
