// Draws the way that its object went in the last moments.
#pragma once

#include <vector>

#include "engine/renderers/Renderer.h"

namespace Brastel {

class TrailRenderer final : public Renderer {
public:
    bool IsEmitting() const { return emitting; }
    // What is drawn already fades in its own time.
    void SetEmitting(bool value) { emitting = value; }
    void Clear();

    // The trail in the world.
    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;
    bool IsInWorldSpace() const override { return true; }

    void OnEnable() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(TrailRenderer)
    struct Point {
        Vector2 place;
        float age;
        bool starts;  // a new stretch: not joined to the point before
    };

    bool emitting = true;
    float time = 0.5f;  // seconds that a point stays
    float pointDistance = 0.1f;
    float startWidth = 0.5f, endWidth = 0;  // at the object, at the end
    Color startColor = Color::White(), endColor{1, 1, 1, 0};
    std::vector<Point> points;  // the oldest first; the last one is where the object is
    bool joined = false;        // the last point still moves with the object
};
DESCRIBE_DERIVED(
    TrailRenderer, Renderer, emitting, time, pointDistance, startWidth, endWidth, startColor, endColor)

}
