// Plays a sound when its element is clicked.
#pragma once

#include "engine/widgets/Widget.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class ButtonSound : public Widget {
public:
    std::shared_ptr<const AudioPreset> audioPreset;

    void OnPointerClick(PointerEvent& event) override;
};
DESCRIBE(ButtonSound, audioPreset)

}
