/*
 * Fills a bar through consecutive steps, waiting for each count and for the celebration before the
 * next.
 */
#include "src/client/ui/rewards/FillSteps.h"

namespace Brastel {

static constexpr float STEP_DURATION = 0.5f;  // seconds for a whole step

Routine FillSteps(StepBar bar, int fromStep, int fromValue, int toStep, int toValue) {
    for (int step = fromStep; step <= toStep; ++step) {
        bar.stepLabel->SetText(std::to_string(step));
        const int needed = bar.getNeeded(step);
        // From step 2 at 30 to step 4 at 10, step 2 starts at 30, step 3 is filled whole and step
        // 4 ends at 10.
        const int start = step == fromStep ? fromValue : 0, end = step == toStep ? toValue : needed;
        // Going from 30 to 100 of 100 takes 0.35 seconds.
        const float duration =
            needed < 1 ? STEP_DURATION : float(end - start) / float(needed) * STEP_DURATION;
        const RoutineHandle counting =
            bar.animator->Animate(start, end, 0, needed, bar.valueChangeAudioPreset, duration);
        co_await counting;
        if (step == toStep) break;
        bar.stepLabel->SetText(std::to_string(step + 1));
        bar.animController->PlayAnimation("Show");
        while (bar.animController && bar.animController->IsPlaying()) co_await NextFrame();
    }
}

}
