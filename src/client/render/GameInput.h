// Turns fingers into what the game understands: a button that is held, a side, and two pointers for scripts.
//
// The host asks once before each step of its game. Fingers on elements of the interface don't count until
// they slide off; one that was taken stays taken wherever it goes.
#pragma once

#include "engine/input/TouchList.h"
#include "engine/object/Object.h"
#include "src/shared/game/GameInputState.h"

namespace Brastel {

class GameCamera;

class GameInput final : public Component {
public:
    void Initialize(bool allowDirection) { allowDirectionChange = allowDirection; }
    void ResetState();
    void ProcessInput();

    bool IsFingerIdFree(int finger) const;
    bool IsOverUI(Vector2 screen) const;

    GameInputState State;
    bool Disabled = false;

    Ref<GameCamera> gameCamera;  // for the places of pointers in the world

private:
    void Track(GameInputTouch& pointer);
    void Take(GameInputTouch& pointer);
    void Use(GameInputTouch& pointer, const Touch& finger, GameInputTouchState state);

    bool allowDirectionChange = false;
};
DESCRIBE(GameInput, gameCamera)

}
