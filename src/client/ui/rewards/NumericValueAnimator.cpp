/*
 * Shows a number as text, as a slider or as both, and can count from one value to another with a
 * sound. Count calls SetValue each frame and ends on the exact target.
 */
#include "src/client/ui/rewards/NumericValueAnimator.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(NumericValueAnimator)

void NumericValueAnimator::SetValue(int32_t value, int32_t minValue, int32_t maxValue) {
    if (label) {
        // Without a positive maximum the number stands alone: "30" instead of "30/100".
        label->SetText(std::to_string(value) + (maxValue > 0 ? "/" + std::to_string(maxValue) : ""));
    }
    if (!slider) return;
    const float range = float(maxValue) - float(minValue);
    // An empty range shows a full bar and avoids dividing by zero.
    slider->SetValue(range > 0 ? std::clamp((float(value) - float(minValue)) / range, 0.0f, 1.0f) : 1);
}

RoutineHandle NumericValueAnimator::Animate(
    int32_t fromValue, int32_t toValue, int32_t minValue, int32_t maxValue,
    std::shared_ptr<const AudioPreset> audioPreset, float duration) {
    return Run(Count(fromValue, toValue, minValue, maxValue, std::move(audioPreset), duration));
}

Routine NumericValueAnimator::Count(
    int32_t fromValue, int32_t toValue, int32_t minValue, int32_t maxValue,
    std::shared_ptr<const AudioPreset> audioPreset, float duration) {
    // The handle is about to be replaced, after which the earlier sound could no longer be stopped
    // through it.
    tick.Stop();
    if (audioPreset) tick = Audio::PlaySound(audioPreset, nullptr, 1, 1, true);
    for (float timer = 0; timer < duration; timer += GetClock().deltaTime) {
        // The difference of two int32_t values can overflow their type, but not a double.
        const double way = double(toValue) - double(fromValue);
        SetValue(int32_t(fromValue + double(timer / duration) * way), minValue, maxValue);
        co_await NextFrame();
    }
    tick.Stop();
    // The loop ends short of the target, and doesn't run at all for a duration of 0.
    SetValue(toValue, minValue, maxValue);
}

void NumericValueAnimator::Stop() {
    StopRoutines();
    // A stopped routine doesn't reach its own call that ends the sound.
    tick.Stop();
}

}
