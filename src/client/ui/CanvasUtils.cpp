/*
 * Shifts the viewport position so that the centre is zero, then scales it: (0.75, 0.5) on a canvas
 * of 800 by 600 becomes (200, 0).
 */
#include "src/client/ui/CanvasUtils.h"

#include "engine/renderers/Camera.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

Vector2 CanvasUtils::WorldToCanvas(const Rectangle& canvas, Vector2 worldPosition, const Camera& camera) {
    return (camera.WorldToViewport(worldPosition) - Vector2(0.5f, 0.5f)) * canvas.Size();
}

}
