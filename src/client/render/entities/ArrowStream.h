// Arrows that run up a beam at even distances and fade towards its end. They show where it carries things.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class ArrowStream final : public Renderer {
public:
    static constexpr float MOST_ARROWS = 250;  // a longer beam has none beyond
    static constexpr float LARGEST = 3;        // times the size of the picture

    void SetLength(float value);
    void Update() override { MarkChanged(); }
    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;

private:
    DESCRIBED_PRIVATELY(ArrowStream)

    std::shared_ptr<const Sprite> sprite;
    float length = 10, spacing = 2;  // units
    float speed = 2;                 // units a second
    float startAlpha = 0.85f;
};
DESCRIBE_DERIVED(ArrowStream, Renderer, sprite, length, spacing, speed, startAlpha)

}
