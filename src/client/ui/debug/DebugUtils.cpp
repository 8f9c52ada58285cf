/*
 * Draws an arrow as three lines, a shaft and two strokes for the head, which DrawArrow hands to
 * the overlay's DebugLines. They are kept in world coordinates and converted through the camera
 * only when drawn. Adding and drawing both compare the clock's frame with the stored one, which
 * limits the lines to the frame they were added in.
 */
#include "src/client/ui/debug/DebugUtils.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/ui/debug/DebugInfo.h"

namespace Brastel {

REGISTER_COMPONENT(DebugLines)

namespace {

constexpr float LINE_WIDTH = 2;

// Rotates about the origin: (1, 0) turned by 90 degrees becomes (0, 1).
Vector2 Turned(Vector2 v, float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(angle), cosine = std::cos(angle);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

}

void DebugUtils::DrawArrow(
    Vector2 start, Vector2 dir, Color color, float arrowHeadLength, float arrowHeadAngle) {
    const DebugInfo* info = DebugInfo::Shown(DebugInfoMode::ALL);
    if (!info) return;
    const Vector2 tip = start + dir;
    info->lines->Add(start, tip, color);
    // Without a direction it points to the right.
    const float length = dir.Length();
    // Leads from the tip back along the shaft, as long as the head: a direction of (3, 4) and a
    // head of 10 give (-6, -8). Each stroke is this vector turned to one side.
    const Vector2 back = (length > 0 ? dir / length : Vector2(1, 0)) * -arrowHeadLength;
    info->lines->Add(tip, tip + Turned(back, arrowHeadAngle), color);
    info->lines->Add(tip, tip + Turned(back, -arrowHeadAngle), color);
}

void DebugLines::Add(Vector2 from, Vector2 to, Color color) {
    // The first line of a new frame drops those of the earlier one; later calls in the same frame
    // append.
    if (const int64_t now = GetClock().frame; now != frame) {
        lines.clear();
        frame = now;
    }
    lines.push_back({from, to, color});
}

void DebugLines::Draw(Painter& painter) {
    // Old lines stay in the list until the next Add, so a frame without any must not draw them.
    if (frame != GetClock().frame) return;
    for (const Line& line : lines) {
        std::array<Vector2, 2> points;
        Area().FromScreen(cameraRef->WorldToScreen(line.from), points[0]);
        Area().FromScreen(cameraRef->WorldToScreen(line.to), points[1]);
        painter.DrawLine(points, LINE_WIDTH, line.color);
    }
}

}
