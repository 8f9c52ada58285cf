/*
 * Turns the input of a frame into pointer events for widgets. Run() first breaks off presses whose
 * elements are gone, then Take() hands each input to the method for its kind, or to the selected
 * control. A Pointer for each finger and mouse button keeps its event and the elements found at
 * the press, which may differ for press, click and drag. TakerOf() climbs from the topmost element
 * to the nearest that takes a kind, and Send() delivers to the widgets there.
 */
#include "engine/controls/Pointers.h"

#include <algorithm>
#include <array>

#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

namespace {

// How far a finger moves before it drags, in fractions of the screen's shorter side.
constexpr float DRAG_THRESHOLD = 1.0f / 72;

// A screen of 1920 x 1080 gives 1080 / 72 = 15 pixels.
float DragThreshold() {
    Vector2Int screen = Display::Size();
    return float(std::min(screen.x, screen.y)) * DRAG_THRESHOLD;
}

// Fits the constants of PointerEvent as long as the buttons count left, right, middle from 0.
int PointerOf(MouseButton button) { return PointerEvent::MOUSE_LEFT - int(button); }

}

Pointers& Pointers::Current() { return Runtime::Current().Service<Pointers>(); }

// --- Who gets what ----------------------------------------------------------------------------------------

Object* Pointers::TakerOf(Object* from, PointerKind kind) {
    for (Object* element = from; element; element = element->Parent()) {
        bool takes = false;
        // The mask has one bit for each kind: SCROLL, the tenth, is 1 << 9.
        ForEachWidget(*element, 1u << int(kind), [&](Widget& widget) { takes |= widget.Takes(kind); });
        if (takes) return element;
    }
    return nullptr;
}

void Pointers::Send(Object* element, PointerKind kind, PointerEvent& event) {
    if (!element) return;
    std::array<Ref<Widget>, 8> takers;  // a handler may change what is on the element
    size_t count = 0;
    ForEachWidget(*element, 1u << int(kind), [&](Widget& widget) {
        if (widget.Takes(kind) && count < takers.size()) takers[count++] = &widget;
    });
    for (size_t n = 0; n < count; ++n) {
        // An earlier handler may have destroyed this one.
        if (!takers[n]) continue;
        // Caught for each widget, so that one that throws doesn't keep the event from the others.
        try {
            takers[n]->Send(kind, event);
        } catch (...) {
            Log::Error("unhandled exception in a pointer event: " + Log::CurrentException());
        }
    }
}

// --- Pointers ---------------------------------------------------------------------------------------------

Pointers::Pointer& Pointers::Find(int id) {
    for (Pointer& pointer : pointers) {
        if (pointer.event.pointer == id) return pointer;
    }
    pointers.emplace_back().event.pointer = id;
    return pointers.back();
}

void Pointers::Hover(Pointer& pointer, Object* hit) {
    pointer.event.hit = hit;
    Object* element = TakerOf(hit, PointerKind::ENTER);
    if (pointer.entered == element) return;
    Ref<Object> left = pointer.entered;
    // Noted before any handler runs, so that one that leads back here doesn't cause the same exit
    // twice.
    pointer.entered = element;
    Send(left.Get(), PointerKind::EXIT, pointer.event);
    Send(pointer.entered.Get(), PointerKind::ENTER, pointer.event);
}

void Pointers::Press(int id, Vector2 position) {
    Interface& interface = Interface::Current();
    Pointer& pointer = Find(id);
    // A press whose end never came is ended first, so that its element still gets an up.
    if (pointer.isDown) LetGo(pointer);
    Object* hit = interface.ElementAt(position);
    Selectable* control = hit ? hit->GetInParents<Selectable>() : nullptr;
    if (Selectable* old = Selected(); old != control) {
        // The selection changes before the down is sent. A press beside all controls selects none.
        Select(control);
        if (old) {
            // What ends with the old selection, say an edit, may have rebuilt what lies here.
            interface.UpdateLayout();
            hit = interface.ElementAt(position);
        }
    }
    // A fresh event, so that what handlers of the last press did to mayClick and useDragThreshold
    // is forgotten.
    PointerEvent event;
    event.pointer = id;
    event.position = event.pressPosition = position;
    pointer.event = event;
    pointer.isDown = true;
    pointer.isDragging = false;
    Hover(pointer, hit);
    pointer.pressed = TakerOf(hit, PointerKind::DOWN);
    // An element that takes only the up is remembered as well, or Release() would have nobody to
    // tell.
    if (!pointer.pressed) pointer.pressed = TakerOf(hit, PointerKind::UP);
    pointer.clicked = TakerOf(hit, PointerKind::CLICK);
    pointer.dragged = TakerOf(hit, PointerKind::DRAG);
    Send(pointer.pressed.Get(), PointerKind::DOWN, pointer.event);
    Send(pointer.dragged.Get(), PointerKind::POTENTIAL_DRAG, pointer.event);
}

void Pointers::Move(int id, Vector2 position) { MoveTo(Find(id), position); }

void Pointers::MoveTo(Pointer& pointer, Vector2 position) {
    PointerEvent& event = pointer.event;
    event.movement = position - event.position;
    event.position = position;
    event.scroll = {};
    Hover(pointer, Interface::Current().ElementAt(position));
    if (!pointer.isDown || !pointer.dragged || event.movement == Vector2()) return;
    if (!pointer.isDragging) {
        float threshold = event.useDragThreshold ? DragThreshold() : 0;
        // Compares squares, which saves the root. With a threshold of 15, a way of (9, 12) is 81 +
        // 144 = 225 and already drags. A threshold of 0 lets the first movement through.
        if ((position - event.pressPosition).LengthSquared() < threshold * threshold) return;
        pointer.isDragging = true;
        event.mayClick = false;
        // When another element takes over the drag, as a scroll view does from a button in it, the
        // pressed one gets its up now. It is forgotten before the call, so Release() doesn't send
        // a second one. If both are the same element, its up waits until after END_DRAG.
        if (pointer.pressed && pointer.pressed != pointer.dragged) {
            Ref<Object> pressed = std::exchange(pointer.pressed, nullptr);
            Send(pressed.Get(), PointerKind::UP, event);
        }
        Send(pointer.dragged.Get(), PointerKind::BEGIN_DRAG, event);
    }
    // Also sent in the move that begins the drag. Its movement is just the last step, not the
    // whole way since the press.
    Send(pointer.dragged.Get(), PointerKind::DRAG, event);
}

void Pointers::Release(int id, Vector2 position) {
    Pointer& pointer = Find(id);
    if (!pointer.isDown) return;
    // The last stretch may still begin a drag, which then prevents the click, and it renews `hit`
    // for the check below.
    MoveTo(pointer, position);
    PointerEvent& event = pointer.event;
    event.movement = {};
    pointer.isDown = false;
    if (std::exchange(pointer.isDragging, false)) Send(pointer.dragged.Get(), PointerKind::END_DRAG, event);
    Send(pointer.pressed.Get(), PointerKind::UP, event);
    Object* clicked = pointer.clicked.Get();
    // Read after the up, whose handlers may take the click away. The pointer must also still be
    // over something that leads to the element found at the press: sliding off a button and
    // letting go there clicks nothing.
    if (event.mayClick && clicked && clicked->IsActiveInTree() &&
        TakerOf(event.hit.Get(), PointerKind::CLICK) == clicked) {
        Send(clicked, PointerKind::CLICK, event);
    }
    pointer.pressed = pointer.clicked = pointer.dragged = nullptr;
    // A lifted finger is nowhere, so what it had entered gets its exit. The mouse stays where it
    // is and goes on hovering.
    if (id >= 0) Hover(pointer, nullptr);
}

void Pointers::Cancel(int id) { LetGo(Find(id)); }

void Pointers::LetGo(Pointer& pointer) {
    if (!pointer.isDown) return;
    pointer.isDown = false;
    // Before the up is sent, so that its handlers already see that no click follows.
    pointer.event.mayClick = false;
    if (std::exchange(pointer.isDragging, false)) {
        Send(pointer.dragged.Get(), PointerKind::END_DRAG, pointer.event);
    }
    Send(pointer.pressed.Get(), PointerKind::UP, pointer.event);
    pointer.pressed = pointer.clicked = pointer.dragged = nullptr;
    if (pointer.event.pointer >= 0) Hover(pointer, nullptr);
}

void Pointers::Scroll(int id, Vector2 position, Vector2 amount) {
    Pointer& pointer = Find(id);
    // A copy: the pointer's own position must stay, as the next move measures its movement from
    // it.
    PointerEvent event = pointer.event;
    event.position = position;
    event.movement = {};
    event.scroll = amount;
    event.hit = Interface::Current().ElementAt(position);
    Send(TakerOf(event.hit.Get(), PointerKind::SCROLL), PointerKind::SCROLL, event);
}

// Sends a click without down, up or selection. The event keeps pointer 0, which counts as primary,
// so buttons accept it.
void Pointers::Click(Object& element) {
    PointerEvent event;
    if (Rectangle* area = Rectangle::Of(element)) event.position = area->OnScreen().Center();
    event.pressPosition = event.position;
    event.hit = &element;
    Send(TakerOf(&element, PointerKind::CLICK), PointerKind::CLICK, event);
}

// --- Selection --------------------------------------------------------------------------------------------

Selectable* Pointers::Selected() const {
    Selectable* control = selected.Get();
    // A control that was switched off stays stored, but doesn't count as selected while it is off.
    return control && control->IsActiveAndEnabled() ? control : nullptr;
}

void Pointers::Select(Selectable* control) {
    if (selected == control) return;
    Ref<Selectable> old = selected;
    Ref<Selectable> now = selected = control;
    if (old) old->OnDeselect();
    // OnDeselect() may have selected something else or destroyed the new control, which then must
    // not be told.
    if (now && selected == now) now->OnSelect();
}

bool Pointers::IsEditingText() const {
    Selectable* control = Selected();
    // The flag holds until the next Run(), so a key that ended an edit still counts as typed into
    // the text in this frame.
    return textTookKeys || (control && control->EditsText());
}

// --- Frames -----------------------------------------------------------------------------------------------

void Pointers::Run() {
    textTookKeys = false;
    for (Pointer& pointer : pointers) {
        // What was hidden under the finger gets its up now.
        auto isGone = [](const Ref<Object>& element) {
            // A reference that was never set is not gone; one that was set and is null now has
            // lost its element.
            return !element.IsNone() && (!element || !element->IsActiveInTree());
        };
        if (pointer.isDown && (isGone(pointer.pressed) || (pointer.isDragging && isGone(pointer.dragged)))) {
            LetGo(pointer);
        }
    }
    for (const InputEvent& event : Input::Current().Events()) Take(event);
}

void Pointers::Take(const InputEvent& event) {
    switch (event.kind) {
        case InputEvent::Kind::TOUCH:
            switch (event.phase) {
                case TouchPhase::BEGAN:
                    return Press(event.finger, event.position);
                case TouchPhase::ENDED:
                    return Release(event.finger, event.position);
                case TouchPhase::CANCELLED:
                    return Cancel(event.finger);
                default:
                    return Move(event.finger, event.position);
            }
        case InputEvent::Kind::MOUSE_MOVE:
            for (MouseButton button : {MouseButton::LEFT, MouseButton::RIGHT, MouseButton::MIDDLE}) {
                int id = PointerOf(button);
                // The left button stands for the mouse itself and hovers even when it is up. The
                // others follow only during their own press.
                if (id == PointerEvent::MOUSE_LEFT || Find(id).isDown) Move(id, event.position);
            }
            return;
        case InputEvent::Kind::MOUSE_BUTTON:
            if (event.down) return Press(PointerOf(event.button), event.position);
            return Release(PointerOf(event.button), event.position);
        case InputEvent::Kind::WHEEL:
            return Scroll(PointerEvent::MOUSE_LEFT, event.position, event.scroll);
        case InputEvent::Kind::FOCUS_LOST:
            // The ups of these presses may never arrive. LetGo() passes over pointers that aren't
            // down.
            for (size_t n = 0; n < pointers.size(); ++n) LetGo(pointers[n]);
            return;
        default:
            if (Selectable* control = Selected()) {
                // Noted before the control gets the input, which may end the edit.
                textTookKeys |= control->EditsText();
                control->OnInput(event);
            }
    }
}

}
