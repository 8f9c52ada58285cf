// Covers what a camera shows, in one colour: wholly, or around a hole in its middle.
//
// Its three parts are shown one at a time. Sizes and places are pixels of the window.
#pragma once

#include "engine/renderers/Camera.h"

namespace Brastel {

enum class CoverPart : int32_t { NONE, FULL, CIRCLE, RECTANGLE };
DESCRIBE_ENUM(CoverPart, NONE, FULL, CIRCLE, RECTANGLE)

class TransitionOverlay final : public Component {
public:
    Ref<Camera> camera;  // the overlay spans its view; null: the window

    Color color = Color::Black();
    CoverPart part = CoverPart::NONE;
    float opacity = 1;    // of all of it together
    Vector2 offset;       // of the full rectangle from where it covers the view
    Vector2 holeSize;     // of the circle or rectangle: width and height
    float holeAngle = 0;  // of the rectangle, in degrees
    bool covers = false;  // the owner's: whether it was last shown to cover the view

    Vector2 Size() const;  // of the view

    Rect View() const;

    // Those that are enabled, for the painter.
    static std::vector<TransitionOverlay*>& Shown();

    void OnEnable() override;
    void OnDisable() override;
};
DESCRIBE(TransitionOverlay, camera, color, part, opacity, offset, holeSize, holeAngle)

}
