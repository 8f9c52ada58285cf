/*
 * Frames objects with a camera of its own and encodes what it sees as a PNG. Capture takes the box
 * from GetBounds, fits the camera to it and moves the objects to the capture layer just while the
 * picture is taken. If the painter can't draw, the picture is encoded as it was allocated.
 */
#include "src/features/editor/CaptureController.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/renderers/Renderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "src/shared/graphics/SolidParts.h"

namespace Brastel {

REGISTER_COMPONENT(CaptureController)

namespace {

constexpr float SMALLEST_VIEW = 0.1f;  // for what draws nothing

}

Bounds CaptureController::GetBounds(std::span<Object* const> targets) {
    Bounds bounds;
    for (const Object* target : targets) {
        std::vector<Renderer*> renderers;
        target->CollectInTree(renderers, true);
        Bounds simulated;
        for (const Renderer* renderer : renderers) {
            if (IsSolid(*renderer)) simulated.Add(renderer->WorldBounds());
        }
        if (simulated.empty) continue;
        // Renderer bounds follow the simulated placement. This takes a point back into the
        // target's own space and out to where the target is drawn.
        const Matrix drawn = SmoothMotion::DrawnMatrix(*target) * target->WorldMatrix().Inverse();
        bounds.Add(Bounds(drawn.Point(simulated.min), drawn.Point(simulated.max)));
    }
    return bounds;
}

Bytes CaptureController::Capture(
    std::span<Object* const> targets, int width, int height, float orthographicSizeOffset) {
    Painter& painter = Runtime::Current().Service<Painter>();
    Picture picture{width, height, Bytes(size_t(width) * size_t(height) * 4)};
    if (painter.CanDraw()) {
        const Bounds bounds = GetBounds(targets);
        const Vector2 extents = bounds.Size().XY() * 0.5f;
        const float aspect = float(width) / float(height);
        cameraRef->object->SetPosition(bounds.Center().XY());
        cameraRef->SetAspect(aspect);
        // The half height must cover both directions: a box of 6 by 2 in a picture of 200 by 100
        // needs max(3 / 2, 1) = 1.5, before the offset.
        cameraRef->SetHalfHeight(
            std::max(std::max(extents.x / aspect, extents.y) + orthographicSizeOffset, SMALLEST_VIEW));

        const int layer = RenderLayerNamed("Capture");
        for (Object* target : targets) target->SetRenderLayerInTree(layer);
        picture = painter.CaptureCamera(*cameraRef, {width, height});
        for (Object* target : targets) target->SetRenderLayerInTree(DEFAULT_RENDER_LAYER);
    }
    return EncodePng(picture);
}

}
