// Sends fingers and mouse to the elements under them.
//
// One press goes: enter, down, potential drag, begin drag, drags, end drag, up, click, exit. Each kind goes
// to the nearest element, from the hit one upwards, that has a hook for it, never to what lies below. The
// element that got the down also gets the up, wherever the finger is then and whatever happened to it. When a
// drag belongs to another element than the press, say a list around the row, it takes the press away from the
// row: up without a click.
#pragma once

#include <deque>

#include "engine/controls/Selectable.h"

namespace Brastel {

struct InputEvent;

class Pointers {
public:
    static Pointers& Current();

    // What the player does, or what a test or tool pretends that they do. Any number may be a pointer.
    void Press(int pointer, Vector2 position);
    void Move(int pointer, Vector2 position);
    void Release(int pointer, Vector2 position);
    void Cancel(int pointer);  // lets go without a click
    void Scroll(int pointer, Vector2 position, Vector2 amount);
    // A click without a press.
    void Click(Object& element);

    // The control that keys and texts go to. A press sets it; a press on anything else clears it.
    Selectable* Selected() const;
    void Select(Selectable* control);
    bool IsSelected(const Selectable& control) const { return selected == &control; }
    // Keys aren't shortcuts then, the one that ended the edit included.
    bool IsEditingText() const;

    // Once a frame.
    void Run();

private:
    struct Pointer {
        PointerEvent event;
        Ref<Object> pressed, clicked, dragged, entered;
        bool isDown = false, isDragging = false;
    };

    Pointer& Find(int id);
    void Take(const InputEvent& event);
    void MoveTo(Pointer& pointer, Vector2 position);
    void Hover(Pointer& pointer, Object* hit);
    void LetGo(Pointer& pointer);
    static Object* TakerOf(Object* from, PointerKind kind);
    static void Send(Object* element, PointerKind kind, PointerEvent& event);

    std::deque<Pointer> pointers;  // stay where they are while handlers bring new ones
    Ref<Selectable> selected;
    bool textTookKeys = false;  // in this frame
};

}
