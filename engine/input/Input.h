// What the player does with fingers, mouse and keys.
//
// The platform's events are taken at the start of every frame; tests feed the same by hand. Positions are
// pixels of the drawn picture, from the bottom left.
#pragma once

#include <bitset>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/input/Keys.h"
#include "engine/input/TouchList.h"

union SDL_Event;

namespace Brastel {

// One thing that happened, and what that kind of thing needs.
struct InputEvent {
    enum class Kind { TOUCH, MOUSE_MOVE, MOUSE_BUTTON, WHEEL, KEY, TEXT, COMPOSITION, FOCUS_LOST };
    Kind kind;
    Vector2 position{};
    Vector2 scroll{};  // WHEEL: in notches; above 0 = up, and right
    int finger = 0;
    TouchPhase phase{};
    MouseButton button{};
    Key key = Key::NONE;
    bool down = false;                    // MOUSE_BUTTON, KEY
    bool control = false, shift = false;  // KEY: held when it went down
    std::string text{};  // TEXT: what was typed; COMPOSITION: what an input method holds ready
};

class Input {
public:
    Input();
    static Input& Current();

    // The fingers, in the order in which they came down. The left mouse button counts as one, and so does the
    // space bar, in the middle of the screen. Inside a fixed step this is what happened since the last step:
    // no press is lost, however short it was.
    std::span<const Touch> Touches() const { return inSteps ? stepTouches.Listed() : frameTouches.Listed(); }

    bool WentDown(Key key) const { return keysDown[size_t(key)]; }  // in this frame
    bool WentUp(Key key) const { return keysUp[size_t(key)]; }
    bool IsHeld(Key key) const { return keysHeld[size_t(key)]; }
    // Also when it was let go in this frame, after a key that went down with it.
    bool IsControlHeld() const { return usedControl || IsAnyHeld(Key::LEFT_CONTROL, Key::RIGHT_CONTROL); }
    bool IsShiftHeld() const { return usedShift || IsAnyHeld(Key::LEFT_SHIFT, Key::RIGHT_SHIFT); }
    bool IsAltHeld() const { return IsHeld(Key::LEFT_ALT) || IsHeld(Key::RIGHT_ALT); }

    Vector2 MousePosition() const { return mousePosition; }
    bool WentDown(MouseButton button) const { return buttonsDown[size_t(button)]; }
    bool WentUp(MouseButton button) const { return buttonsUp[size_t(button)]; }
    bool IsHeld(MouseButton button) const { return buttonsHeld[size_t(button)]; }

    std::span<const InputEvent> Events() const { return events; }  // of this frame, in order

    // While somebody types, letters come as TEXT and the space bar doesn't count as a touch. An input method
    // shows its choices beside `caret`.
    void StartTyping(Rect caret);
    void StopTyping();
    // Letters come from real keys: a field may begin to be edited without a keyboard covering the screen.
    static bool HasKeyboard();

    // By hand, for the next frame.
    void FeedTouch(int finger, TouchPhase phase, Vector2 position);
    void FeedMouse(Vector2 position);
    void FeedMouse(MouseButton button, bool down, Vector2 position);
    void FeedWheel(Vector2 notches, Vector2 position);
    void FeedKey(Key key, bool down);
    void FeedText(std::string_view text);
    void FeedComposition(std::string_view text);
    void FeedFocusLost();

private:
    void BeginFrame();
    void Take(const SDL_Event& event);
    void Apply(InputEvent& event);
    bool IsAnyHeld(Key left, Key right) const { return IsHeld(left) || IsHeld(right); }
    void AddTouch(int finger, TouchPhase phase, Vector2 position);
    int FingerOf(int64_t platformId, bool isUp);

    std::vector<InputEvent> events, fed;
    TouchList stepTouches, frameTouches;
    std::vector<int64_t> platformFingers;  // the platform's names; a finger is the index of its own
    std::bitset<size_t(Key::COUNT)> keysHeld, keysDown, keysUp;
    std::bitset<3> buttonsHeld, buttonsDown, buttonsUp;
    Vector2 mousePosition;
    bool inSteps = false, typing = false;
    bool usedControl = false, usedShift = false;  // in this frame, with another key
};

}
