// Looks at the world: an orthographic view of what lies on its render layers.
//
// Cameras that are active draw into the window in the order of `order`, each into its viewport. What a camera
// looks at follows from its object's place and angle; depth from 0 to 500 is visible. All conversions are
// right in the same call after a change, and need no display.
#pragma once

#include "engine/draw/Layers.h"
#include "engine/object/Object.h"

namespace Brastel {

class Camera final : public Component {
public:
    float HalfHeight() const { return halfHeight; }
    void SetHalfHeight(float value) { halfHeight = value; }
    // Width by height of the view. Not set, it follows from the viewport.
    float Aspect() const;
    void SetAspect(float value) { aspect = value; }

    Rect viewport{0, 0, 1, 1};  // in fractions of the window
    RenderLayers layers;
    int32_t order = 0;
    bool clears = true;  // paints its viewport with the background first
    Color background = Color::Black();

    // Screen places are pixels of the window from its lower left corner.
    Vector2 ScreenToWorld(Vector2 screen) const;  // at depth 0
    Vector2 WorldToScreen(Vector2 world) const;
    Vector2 WorldToViewport(Vector2 world) const;  // 0..1 inside the view
    Rect ViewportInPixels() const;
    Bounds View() const;  // the box around what it sees

    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(Camera)

    float halfHeight = 18;
    float aspect = 0;
};
DESCRIBE(Camera, halfHeight, aspect, viewport, layers, order, clears, background)

}
