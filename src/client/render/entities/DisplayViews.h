// The views of pictures and texts in tile levels, whose colours scripts may change.
#pragma once

#include "engine/text/TextRenderer.h"
#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/Displays.h"

namespace Brastel {

// Draws nothing of its own: colour, material and layer go to the renderer that belongs to the
// entity's gameSprite.
class SpriteEntityView final : public EntityView<SpriteEntity> {
public:
    void Initialize() override;
    void Render() override;
    void ShowEditorInfo() override;

private:
    DESCRIBED_PRIVATELY(SpriteEntityView)
    void UpdateColor() override;
    // Mirrors by a scale of -1 or 1 on each axis, so calling it again never flips back.
    void UpdateFlip();

    Ref<Object> flipTransform;
};
DESCRIBE(SpriteEntityView, flipTransform)

class TextEntityView final : public EntityView<TextEntity> {
public:
    void Initialize() override;
    void Render() override;
    void ShowEditorInfo() override;
    void HideEditorInfo() override { areaTransform->SetActive(false); }

private:
    DESCRIBED_PRIVATELY(TextEntityView)
    void UpdateColor() override { label->SetColor(entity->color); }
    // Takes over box, text and font size, but not the colour, which has its own path.
    void UpdateText();

    Ref<TextRenderer> label;
    // Shows the box of the text while editor info is on.
    Ref<Object> areaTransform;
};
DESCRIBE(TextEntityView, label, areaTransform)

}
