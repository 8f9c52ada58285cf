// Lines over the game that show developers what a number means. They are seen for one frame, while the
// overlay (DebugInfo.h) shows all.
#pragma once

#include <vector>

#include "engine/base/Color.h"
#include "engine/renderers/Camera.h"
#include "engine/widgets/Widget.h"

namespace Brastel {

namespace DebugUtils {

// In units of the world; the angle of the head is in degrees.
void DrawArrow(Vector2 start, Vector2 dir, Color color, float arrowHeadLength, float arrowHeadAngle);

}

// Draws them, as a part of the overlay.
class DebugLines final : public Widget {
public:
    void Add(Vector2 from, Vector2 to, Color color);
    void Draw(Painter& painter) override;

private:
    DESCRIBED_PRIVATELY(DebugLines)
    struct Line {
        Vector2 from, to;
        Color color;
    };

    Ref<Camera> cameraRef;  // looks at the world of the lines
    std::vector<Line> lines;
    int64_t frame = 0;  // to which they belong
};
DESCRIBE(DebugLines, cameraRef)

}
