// The views of what kills by its touch.
#pragma once

#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/Hazards.h"

namespace Brastel {

// A saw is coloured together with its halo. The turning of the blade is animated here, and its
// direction matters for circular saws alone.
class SawEntityView final : public EntityView<SawEntity> {
public:
    void Initialize() override;
    void ShowEditorInfo() override;
    void HideEditorInfo() override;

private:
    DESCRIBED_PRIVATELY(SawEntityView)
    void UpdateColor() override {
        spriteRenderer->SetColor(entity->color);
        Halo::SetColors(*object, entity->color);
    }
    // Leaves saws that aren't circular as they are.
    void UpdateDirection();

    Ref<AnimateRotation> animateRotation;  // of the blade
    Ref<SpriteRenderer> spriteRenderer;
    // At most one is shown, by the sign of the direction; both are hidden with the editor info.
    Ref<Object> positiveDirectionGo, negativeDirectionGo;  // of saws on an arm
};
DESCRIBE(SawEntityView, animateRotation, spriteRenderer, positiveDirectionGo, negativeDirectionGo)

class SpikeEntityView final : public EntityView<SpikeEntity> {
private:
    DESCRIBED_PRIVATELY(SpikeEntityView)
    void UpdateColor() override {
        spriteRenderer->SetColor(entity->color);
        // The halo takes the same colour, so both change together.
        Halo::SetColors(*object, entity->color);
    }

    Ref<SpriteRenderer> spriteRenderer;
};
DESCRIBE(SpikeEntityView, spriteRenderer)

}
