// Shows the value of a slider in the label on its own object.
#pragma once

#include "engine/controls/Slider.h"

namespace Brastel {

class SliderLabel final : public Component {
public:
    void UpdateLabel();
    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(SliderLabel)

    Ref<Slider> slider;
};
DESCRIBE(SliderLabel, slider)

}
