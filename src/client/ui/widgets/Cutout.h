// Darkens the screen but for one place, which the player is meant to look at.
//
//     CutoutController::Instance().Show(button.Position(), button.Size());
#pragma once

#include "engine/widgets/Rectangle.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

// Covers its rectangle, and leaves a hole where the mask is.
class CutoutImage final : public Widget {
public:
    void Draw(Painter& painter) override;

private:
    DESCRIBED_PRIVATELY(CutoutImage)

    Ref<Rectangle> mask;
    Color color{0, 0, 0, 0.75f};
    float radius = 20;  // of the hole's corners
};
DESCRIBE(CutoutImage, mask, color, radius)

class CutoutController final : public Singleton<CutoutController> {
public:
    // As the mask counts them: from its anchors.
    void Show(Vector2 position, Vector2 size);
    void Hide();
    bool IsOpen() const { return isOpen; }

private:
    DESCRIBED_PRIVATELY(CutoutController)

    Ref<AnimController> animController;
    Ref<Rectangle> maskTransform;

    bool isOpen = false;
};
DESCRIBE(CutoutController, animController, maskTransform)

}
