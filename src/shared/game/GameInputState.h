// What the player does in one step of the game. Replays record it, and autoruns are made of it.
#pragma once

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(GameInputTouchState, NONE, DOWN, HELD, RELEASED)

struct GameInputTouch {
    int32_t id = 0;  // the platform's number of the finger
    GameInputTouchState state{};
    Vector2 position;  // in pixels of the screen
    Vector2 worldPosition;

    void Reset() { *this = {}; }
};
DESCRIBE(GameInputTouch, id, state, position, worldPosition)

struct GameInputState {
    bool jump = false;
    int32_t direction = 0;  // -1 left, 1 right
    GameInputTouch touch, secondaryTouch;

    void Reset() { *this = {}; }
    void ResetActions() {
        jump = false;
        direction = 0;
    }
};
DESCRIBE(GameInputState, jump, direction, touch, secondaryTouch)

}
