// The keys that the program knows.
#pragma once

#include <cstdint>

namespace Brastel {

enum class Key : uint8_t {
    NONE,
    RETURN,
    SPACE,
    ESCAPE,  // also the back key of a phone
    DELETE,
    BACKSPACE,
    TAB,
    LEFT,
    RIGHT,
    UP,
    DOWN,
    HOME,
    END,
    PAGE_UP,
    PAGE_DOWN,
    F9,
    F11,
    LEFT_CONTROL,
    RIGHT_CONTROL,
    LEFT_SHIFT,
    RIGHT_SHIFT,
    LEFT_ALT,
    RIGHT_ALT,
    A,
    C,
    D,
    G,
    I,
    N,
    O,
    P,
    S,
    V,
    X,
    Y,
    Z,
    COUNT
};

enum class MouseButton : uint8_t { LEFT, RIGHT, MIDDLE };

}
