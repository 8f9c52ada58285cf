// A speech bubble in the level. It opens with its text, closes after a while and then is gone.
#pragma once

#include <memory>
#include <string>

#include "engine/renderers/SpriteRenderer.h"
#include "engine/text/TextRenderer.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class GameDialog final : public Component {
public:
    void SetReversed(bool value);                 // points the other way; its text doesn't turn
    void Show(std::string text, float duration);  // in seconds of real time; again: from the start

    void OnDisable() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(GameDialog)
    static constexpr float LEAST_HEIGHT = 2.4f, MARGIN = 1;  // above and below the text together

    void SetText(const std::string& text);
    Routine ShowText(std::string text, float duration);

    Ref<AnimController> animController;
    Ref<Object> directionTransform;
    Ref<SpriteRenderer> box;
    Ref<TextRenderer> label;
    std::shared_ptr<const AudioPreset> dialogAudioPreset;
};
DESCRIBE(GameDialog, animController, directionTransform, box, label, dialogAudioPreset)

}
