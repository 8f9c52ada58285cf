// Shows a line through points, in the object's space or in the world.
#pragma once

#include <span>
#include <vector>

#include "engine/renderers/Renderer.h"

namespace Brastel {

class LineRenderer final : public Renderer {
public:
    std::span<const Vector2> Points() const { return points; }
    void SetPoints(std::span<const Vector2> value);
    void SetClosed(bool value);  // the first point is not repeated
    void SetWidth(float value) { SetWidths(value, value); }
    void SetWidths(float start, float end);
    Color StartColor() const { return startColor; }
    void SetColors(Color start, Color end);  // they multiply the renderer's colour
    // Leaves out points that lie closer than that to the line without them.
    void Simplify(float tolerance);

    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;
    bool IsInWorldSpace() const override { return worldSpace; }

private:
    DESCRIBED_PRIVATELY(LineRenderer)

    std::vector<Vector2> points;
    bool closed = false, worldSpace = false, roundEnds = true;
    bool dashed = false;  // every other stretch between two points is left out
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor = Color::White(), endColor = Color::White();
};
DESCRIBE_DERIVED(
    LineRenderer, Renderer, points, closed, worldSpace, roundEnds, dashed, startWidth, endWidth, startColor,
    endColor)

}
