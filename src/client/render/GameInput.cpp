/*
 * Turns the fingers on the screen into the input of a game: up to two are tracked, each in its own
 * slot. A slot goes from NONE to DOWN, HELD and RELEASED, one step per call of ProcessInput, and a
 * finger keeps its slot until it lifts. Both slots feed the same jump and direction.
 */
#include "src/client/render/GameInput.h"

#include <algorithm>

#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/widgets/Interface.h"
#include "src/client/render/GameCamera.h"
#include "src/client/ui/popups/DialogController.h"

namespace Brastel {

REGISTER_COMPONENT(GameInput)

namespace {

bool IsDown(const Touch& finger) {
    return finger.phase != TouchPhase::ENDED && finger.phase != TouchPhase::CANCELLED;
}
bool IsTracked(const GameInputTouch& pointer) {
    return pointer.state == GameInputTouchState::DOWN || pointer.state == GameInputTouchState::HELD;
}

}

void GameInput::ResetState() {
    Disabled = false;
    State.Reset();
}

void GameInput::ProcessInput() {
    auto* story = DialogController::FindInstance();
    if (Disabled || (story && story->IsOpen())) return State.Reset();
    State.ResetActions();
    for (GameInputTouch* pointer : {&State.touch, &State.secondaryTouch}) {
        if (IsTracked(*pointer)) {
            Track(*pointer);
            continue;
        }
        // RELEASED thus lasts for one call. The slot may take another finger in this same pass.
        pointer->state = GameInputTouchState::NONE;
        // The second slot takes a finger only while the first is in use. The first is handled
        // before it, so its state is already that of this step.
        bool isWanted = pointer == &State.touch || State.touch.state != GameInputTouchState::NONE;
        if (isWanted) Take(*pointer);
    }
}

void GameInput::Track(GameInputTouch& pointer) {
    auto fingers = Input::Current().Touches();
    auto found = std::ranges::find_if(
        fingers, [&](const Touch& finger) { return finger.finger == pointer.id && IsDown(finger); });
    // A finger that is gone from the list counts like one that has ended. The slot keeps its last
    // position.
    if (found == fingers.end()) {
        pointer.state = GameInputTouchState::RELEASED;
    } else {
        Use(pointer, *found, GameInputTouchState::HELD);
    }
}

void GameInput::Take(GameInputTouch& pointer) {
    for (const Touch& finger : Input::Current().Touches()) {
        // The interface is asked only here: a finger that slides off it can still be taken later,
        // and one already tracked may slide over it.
        if (!IsDown(finger) || !IsFingerIdFree(finger.finger) || IsOverUI(finger.position)) continue;
        pointer.id = finger.finger;
        return Use(pointer, finger, GameInputTouchState::DOWN);
    }
}

void GameInput::Use(GameInputTouch& pointer, const Touch& finger, GameInputTouchState state) {
    State.jump = true;
    // On a screen 1000 wide, 499 gives -1 and 500 gives 1. With two fingers the second slot is
    // handled last, so its side wins.
    if (allowDirectionChange) State.direction = finger.position.x < float(Display::Size().x / 2) ? -1 : 1;
    pointer.state = state;
    pointer.position = finger.position;
    pointer.worldPosition = gameCamera ? gameCamera->camera->ScreenToWorld(finger.position) : Vector2();
}

bool GameInput::IsFingerIdFree(int finger) const {
    auto has = [finger](const GameInputTouch& pointer) {
        return pointer.state != GameInputTouchState::NONE && pointer.id == finger;
    };
    return !has(State.touch) && !has(State.secondaryTouch);
}

bool GameInput::IsOverUI(Vector2 screen) const { return Interface::Current().ElementAt(screen); }

}
