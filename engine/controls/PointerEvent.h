// What a widget is told when a finger or the mouse does something.
#pragma once

#include <cstdint>

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"
#include "engine/object/Object.h"

namespace Brastel {

// In the order in which they come for one press.
enum class PointerKind : uint8_t {
    ENTER,
    DOWN,
    POTENTIAL_DRAG,  // the last chance to switch the drag threshold off
    BEGIN_DRAG,
    DRAG,
    END_DRAG,
    UP,
    CLICK,
    EXIT,
    SCROLL
};
DESCRIBE_ENUM(PointerKind, ENTER, DOWN, POTENTIAL_DRAG, BEGIN_DRAG, DRAG, END_DRAG, UP, CLICK, EXIT, SCROLL)

struct PointerEvent {
    static constexpr int MOUSE_LEFT = -1, MOUSE_RIGHT = -2, MOUSE_MIDDLE = -3;

    int pointer = 0;                  // fingers count from 0, the buttons of the mouse are below
    Vector2 position, pressPosition;  // in pixels of the screen
    Vector2 movement;                 // since the last event of this pointer
    Vector2 scroll;                   // of the wheel; y above 0 zooms in
    Ref<Object> hit;                  // the topmost element under the pointer
    bool mayClick = true;             // a handler that takes this away prevents the click of this press
    bool useDragThreshold = true;
    int display = 0;  // the program's only window

    // A finger, or the button of the mouse that counts as one.
    bool IsPrimary() const { return pointer >= MOUSE_LEFT; }
    // Whether the pointer is on the element or something in it, and not on what covers it.
    bool IsOn(const Object& element) const { return hit && hit->IsInside(element); }
};

}
