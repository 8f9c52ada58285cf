// A banner at the upper edge for good news, with a sound. A new one takes the place of the old.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class TopPopupController final : public Singleton<TopPopupController> {
public:
    static constexpr float DURATION = 3;  // seconds of real time

    void Show(const std::string& text);
    void Hide();
    bool IsOpen() const { return isOpen; }

private:
    DESCRIBED_PRIVATELY(TopPopupController)

    Ref<AnimController> animController;
    Ref<Label> label;
    std::shared_ptr<const AudioPreset> showAudioPreset;

    bool isOpen = false;
};
DESCRIBE(TopPopupController, animController, label, showAudioPreset)

}
