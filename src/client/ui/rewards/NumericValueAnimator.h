// A number that counts up on a label and a bar, with a ticking sound.
#pragma once

#include "engine/controls/Slider.h"
#include "engine/widgets/Label.h"
#include "src/client/audio/AudioInstance.h"

namespace Brastel {

class NumericValueAnimator final : public Component {
public:
    // "40/100"; the number alone without a maximum.
    void SetValue(int32_t value, int32_t minValue, int32_t maxValue);
    // In scaled seconds. The sound may be null.
    RoutineHandle Animate(
        int32_t fromValue, int32_t toValue, int32_t minValue, int32_t maxValue,
        std::shared_ptr<const AudioPreset> audioPreset, float duration);
    void Stop();

    void OnDisable() override { Stop(); }

private:
    DESCRIBED_PRIVATELY(NumericValueAnimator)
    Routine Count(
        int32_t fromValue, int32_t toValue, int32_t minValue, int32_t maxValue,
        std::shared_ptr<const AudioPreset> audioPreset, float duration);

    Ref<Label> label;    // may be null,
    Ref<Slider> slider;  // as may this
    AudioInstance tick;
};
DESCRIBE(NumericValueAnimator, label, slider)

}
