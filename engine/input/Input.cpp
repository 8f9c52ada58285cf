/*
 * Turns what SDL reports, and what the Feed methods are given, into one queue of InputEvents and
 * works it off once a frame. Take only translates and feeds; BeginFrame swaps the queue in, and
 * Apply changes the key and button bits, the mouse position and the touches. Every touch change
 * goes into two TouchLists, one for frames and one for fixed steps, so that each reader catches up
 * at its own pace. The flag inSteps, set by BeginFrame and cleared in the POINTERS phase, says
 * which of them Touches() shows.
 */
#include "engine/input/Input.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

// In the list of touches; real fingers count from 0.
constexpr int MOUSE_FINGER = -1;
constexpr int SPACE_FINGER = -2;

constexpr std::pair<SDL_Scancode, Key> KEYS[] = {
    {SDL_SCANCODE_RETURN, Key::RETURN},
    {SDL_SCANCODE_KP_ENTER, Key::RETURN},
    {SDL_SCANCODE_SPACE, Key::SPACE},
    {SDL_SCANCODE_ESCAPE, Key::ESCAPE},
    {SDL_SCANCODE_AC_BACK, Key::ESCAPE},
    {SDL_SCANCODE_DELETE, Key::DELETE},
    {SDL_SCANCODE_BACKSPACE, Key::BACKSPACE},
    {SDL_SCANCODE_TAB, Key::TAB},
    {SDL_SCANCODE_LEFT, Key::LEFT},
    {SDL_SCANCODE_RIGHT, Key::RIGHT},
    {SDL_SCANCODE_UP, Key::UP},
    {SDL_SCANCODE_DOWN, Key::DOWN},
    {SDL_SCANCODE_HOME, Key::HOME},
    {SDL_SCANCODE_END, Key::END},
    {SDL_SCANCODE_PAGEUP, Key::PAGE_UP},
    {SDL_SCANCODE_PAGEDOWN, Key::PAGE_DOWN},
    {SDL_SCANCODE_F9, Key::F9},
    {SDL_SCANCODE_F11, Key::F11},
    {SDL_SCANCODE_LCTRL, Key::LEFT_CONTROL},
    {SDL_SCANCODE_RCTRL, Key::RIGHT_CONTROL},
    {SDL_SCANCODE_LSHIFT, Key::LEFT_SHIFT},
    {SDL_SCANCODE_RSHIFT, Key::RIGHT_SHIFT},
    {SDL_SCANCODE_LALT, Key::LEFT_ALT},
    {SDL_SCANCODE_RALT, Key::RIGHT_ALT}};

// Letters go by what is printed on the key, not by where it lies.
constexpr std::pair<SDL_Keycode, Key> LETTERS[] = {
    {SDLK_a, Key::A}, {SDLK_c, Key::C}, {SDLK_d, Key::D}, {SDLK_g, Key::G}, {SDLK_i, Key::I},
    {SDLK_n, Key::N}, {SDLK_o, Key::O}, {SDLK_p, Key::P}, {SDLK_s, Key::S}, {SDLK_v, Key::V},
    {SDLK_x, Key::X}, {SDLK_y, Key::Y}, {SDLK_z, Key::Z}};

// Greek, Cyrillic, Hebrew and Arabic keyboards have no such letters: there they lie where they usually do.
SDL_Keycode GetLetter(const SDL_Keysym& key) {
    // On a Russian keyboard the key of A gives U+0444, which is above 0x7F, so its place counts:
    // SDLK_a + 0. A French keyboard gives a plain letter, which stays as it is, wherever the key
    // lies.
    const bool isLetterKey = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLetterKey && key.sym > 0x7F ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

Vector2 ScreenSize() { return {float(Display::Size().x), float(Display::Size().y)}; }

template <class Table, class Code>
Key Find(const Table& table, Code code) {
    for (auto [known, key] : table) {
        if (known == code) return key;
    }
    return Key::NONE;
}

}

Input::Input() {
    Runtime& runtime = Runtime::Current();
    runtime.AddPhaseWork(FramePhase::INPUT, [this] { BeginFrame(); });
    // Drops what has ended and turns BEGAN into STATIONARY, then lets waiting changes in. A press
    // and release from one frame thus show as BEGAN before this runs and as ENDED after it.
    runtime.AddPhaseWork(FramePhase::FIXED_STEPS, [this] {
        stepTouches.MarkSeen();
        stepTouches.Update();
    });
    runtime.AddPhaseWork(FramePhase::POINTERS, [this] { inSteps = false; });
}

Input& Input::Current() { return Runtime::Current().Service<Input>(); }

void Input::BeginFrame() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
    }
    // Cleared before the swap, or the events of the last frame would land in `fed` and be applied
    // again in the next one.
    events.clear();
    events.swap(fed);
    keysDown.reset();
    keysUp.reset();
    buttonsDown.reset();
    buttonsUp.reset();
    frameTouches.MarkSeen();
    // While no steps run, nothing may pile up for them.
    if (!(GetClock().timeScale > 0)) stepTouches.MarkSeen();
    usedControl = usedShift = false;
    for (InputEvent& event : events) Apply(event);
    frameTouches.Update();
    // No MarkSeen goes before it while time runs: a finger that no step has seen yet stays BEGAN,
    // however many frames pass.
    stepTouches.Update();
    inSteps = true;
}

void Input::AddTouch(int finger, TouchPhase phase, Vector2 position) {
    frameTouches.Add({finger, phase, position});
    stepTouches.Add({finger, phase, position});
}

void Input::Apply(InputEvent& event) {
    // Tells whether the state changed. An up whose key FOCUS_LOST has let go already finds the bit
    // clear and isn't counted a second time.
    auto press = [&](auto& held, auto& went, auto which) {
        if (held[size_t(which)] == event.down) return false;  // a held key repeats itself
        held[size_t(which)] = event.down;
        went[size_t(which)] = true;
        return true;
    };
    TouchPhase phase = event.down ? TouchPhase::BEGAN : TouchPhase::ENDED;
    switch (event.kind) {
        case InputEvent::Kind::TOUCH:
            AddTouch(event.finger, event.phase, event.position);
            break;
        case InputEvent::Kind::MOUSE_MOVE:
            mousePosition = event.position;
            if (IsHeld(MouseButton::LEFT)) AddTouch(MOUSE_FINGER, TouchPhase::MOVED, event.position);
            break;
        case InputEvent::Kind::MOUSE_BUTTON:
            mousePosition = event.position;
            if (press(buttonsHeld, event.down ? buttonsDown : buttonsUp, event.button) &&
                event.button == MouseButton::LEFT) {
                AddTouch(MOUSE_FINGER, phase, event.position);
            }
            break;
        case InputEvent::Kind::KEY:
            // Taken before press changes the bits, and written into the event for readers of
            // Events(). With Ctrl down, C down, C up and Ctrl up in one frame, C gets control =
            // true, and usedControl keeps it for IsControlHeld() although the bit is clear by the
            // end.
            event.control = IsAnyHeld(Key::LEFT_CONTROL, Key::RIGHT_CONTROL);
            event.shift = IsAnyHeld(Key::LEFT_SHIFT, Key::RIGHT_SHIFT);
            if (event.down) {
                usedControl |= event.control;
                usedShift |= event.shift;
            }
            // Letting go of Space counts while typing, too, so that a touch begun before
            // StartTyping comes to its end. Without such a touch TouchList drops the ENDED.
            if (press(keysHeld, event.down ? keysDown : keysUp, event.key) && event.key == Key::SPACE &&
                !(typing && event.down)) {
                AddTouch(SPACE_FINGER, phase, ScreenSize() * 0.5f);
            }
            break;
        case InputEvent::Kind::FOCUS_LOST:
            // Nobody will tell when what is held now is let go.
            keysUp |= keysHeld;
            buttonsUp |= buttonsHeld;
            keysHeld.reset();
            buttonsHeld.reset();
            // Lists fingers that came down earlier in this frame, so that they are cancelled as
            // well. AddTouch only adds to what waits, so the list that is walked here doesn't
            // change.
            frameTouches.Update();
            for (const Touch& touch : frameTouches.Listed()) {
                AddTouch(touch.finger, TouchPhase::CANCELLED, touch.position);
            }
            break;
        default:
            break;
    }
}

void Input::FeedTouch(int finger, TouchPhase phase, Vector2 position) {
    fed.push_back({InputEvent::Kind::TOUCH, position, {}, finger, phase});
}

void Input::FeedMouse(Vector2 position) { fed.push_back({InputEvent::Kind::MOUSE_MOVE, position}); }

void Input::FeedMouse(MouseButton button, bool down, Vector2 position) {
    // The braces fill InputEvent in the order of its fields; 0 and {} hold the places of finger
    // and phase. A new field in between would shift what follows.
    fed.push_back({InputEvent::Kind::MOUSE_BUTTON, position, {}, 0, {}, button, Key::NONE, down});
}

void Input::FeedWheel(Vector2 notches, Vector2 position) {
    fed.push_back({InputEvent::Kind::WHEEL, position, notches});
}

void Input::FeedKey(Key key, bool down) {
    fed.push_back({InputEvent::Kind::KEY, {}, {}, 0, {}, {}, key, down});
}

void Input::FeedText(std::string_view text) {
    fed.push_back({InputEvent::Kind::TEXT});
    fed.back().text = text;
}

void Input::FeedComposition(std::string_view text) {
    fed.push_back({InputEvent::Kind::COMPOSITION});
    fed.back().text = text;
}

void Input::FeedFocusLost() { fed.push_back({InputEvent::Kind::FOCUS_LOST}); }

// May be called again to move the caret: text input that is active isn't started anew. The area
// counts from the top: with a screen 1000 high, a caret at y = 300 and 40 high begins at 660.
void Input::StartTyping(Rect caret) {
    typing = true;
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_Rect area{
        int(caret.x), int(ScreenSize().y - caret.y - caret.height), int(caret.width), int(caret.height)};
    SDL_SetTextInputRect(&area);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void Input::StopTyping() {
    typing = false;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}

// The first test guards the last: without video SDL names no driver, and a null pointer can't
// become a string_view.
bool Input::HasKeyboard() {
    return SDL_WasInit(SDL_INIT_VIDEO) && !SDL_HasScreenKeyboardSupport() &&
           SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
}

// Gives the platform's ids small numbers that are used again. Ids 70 and 71 come down as 0 and 1;
// when 70 goes up it is still told as 0, but its place is free, and 72 gets 0 next while 71 stays
// 1.
int Input::FingerOf(int64_t platformId, bool isUp) {
    constexpr int64_t FREE = -1;
    auto found = std::ranges::find(platformFingers, platformId);
    if (found == platformFingers.end()) found = std::ranges::find(platformFingers, FREE);
    if (found == platformFingers.end()) found = platformFingers.insert(found, FREE);
    *found = isUp ? FREE : platformId;
    return static_cast<int>(found - platformFingers.begin());
}

void Input::Take(const SDL_Event& event) {
    // The mouse counts in points of the window, which may hold several pixels each.
    auto toPixels = [&](uint32_t windowId, int32_t x, int32_t y) {
        int width = 1, height = 1;
        if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
        // SDL counts y from the top. In a window of 800 x 600 points and a picture of 1600 x 1200
        // pixels, (200, 150) becomes (0.25, 0.75) and then (400, 900).
        return Vector2{float(x) / float(width), 1 - float(y) / float(height)} * ScreenSize();
    };
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            // SDL can make touches out of the mouse and mouse events out of touches. Both copies
            // are dropped, here and by SDL_TOUCH_MOUSEID below, or one press would count as two
            // fingers.
            if (event.tfinger.touchId == SDL_MOUSE_TOUCHID) break;
            bool isUp = event.type == SDL_FINGERUP;
            TouchPhase phase = isUp                           ? TouchPhase::ENDED
                               : event.type == SDL_FINGERDOWN ? TouchPhase::BEGAN
                                                              : TouchPhase::MOVED;
            FeedTouch(
                FingerOf(event.tfinger.fingerId, isUp), phase,
                Vector2{event.tfinger.x, 1 - event.tfinger.y} * ScreenSize());
            break;
        }
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            FeedMouse(toPixels(event.motion.windowID, event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button > SDL_BUTTON_RIGHT) break;
            MouseButton button = event.button.button == SDL_BUTTON_LEFT    ? MouseButton::LEFT
                                 : event.button.button == SDL_BUTTON_RIGHT ? MouseButton::RIGHT
                                                                           : MouseButton::MIDDLE;
            FeedMouse(
                button, event.type == SDL_MOUSEBUTTONDOWN,
                toPixels(event.button.windowID, event.button.x, event.button.y));
            break;
        }
        case SDL_MOUSEWHEEL:
            FeedWheel(
                {event.wheel.preciseX, event.wheel.preciseY},
                toPixels(event.wheel.windowID, event.wheel.mouseX, event.wheel.mouseY));
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            Key key = Find(KEYS, event.key.keysym.scancode);
            if (key == Key::NONE) key = Find(LETTERS, GetLetter(event.key.keysym));
            if (key != Key::NONE) FeedKey(key, event.type == SDL_KEYDOWN);
            break;
        }
        case SDL_TEXTINPUT:
            // Some layouts send a letter with Ctrl, too. With Alt as well it is meant: such keys have a third
            // sign.
            if ((SDL_GetModState() & KMOD_CTRL) && !(SDL_GetModState() & KMOD_ALT)) break;
            FeedText(event.text.text);
            break;
        case SDL_TEXTEDITING:
            FeedComposition(event.edit.text);
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) FeedFocusLost();
            break;
        default:
            break;
    }
}

}
