// Changes a number by dragging sideways, on or beside the field that shows it.
#pragma once

#include "engine/widgets/Widget.h"

namespace Brastel {

class DragZone final : public Widget {
public:
    static constexpr float DRAG_SPEED = 0.1f;  // for each pixel

    Event<float> onDragStart, onDrag, onDragEnd;

    void Initialize(float newValue) { value = newValue; }

    void OnPointerDown(PointerEvent&) override { onDragStart.Raise(value); }
    void OnDrag(PointerEvent& event) override {
        value += DRAG_SPEED * event.movement.x;
        onDrag.Raise(value);
    }
    void OnPointerUp(PointerEvent&) override { onDragEnd.Raise(value); }

private:
    DESCRIBED_PRIVATELY(DragZone)

    float value = 0;
};
DESCRIBE(DragZone, value, onDragStart, onDrag, onDragEnd)

}
