// A far picture that never ends sideways, such as a ridge or a field of dust.
//
// It stands beside a Parallax, which moves it against the camera. Whenever it has moved by its own width it
// jumps back, which nobody sees as the picture repeats.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class Backdrop final : public Renderer {
public:
    static constexpr int UPDATE_ORDER = 1;  // after the parallax

    void OnEnable() override;
    void LateUpdate() override;
    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;

private:
    DESCRIBED_PRIVATELY(Backdrop)
    static constexpr int COPIES_ASIDE = 1;  // of the picture, on each side of the middle one
    static constexpr float ROWS_CUT = 4;    // of its pixels, at the top and at the bottom

    std::shared_ptr<const Sprite> sprite;
    Vector2 size{100, 25};  // of one picture
    Ref<Camera> cameraRef;
};
DESCRIBE_DERIVED(Backdrop, Renderer, sprite, size, cameraRef)

}
