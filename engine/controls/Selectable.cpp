/*
 * Remembers whether a pointer is on the control and whether it is pressed, and turns both into one
 * look for the widgets on it. The pointer handlers change these two flags and call UpdateState,
 * which works out the look afresh. Whether the control can be used also depends on the groups
 * above it, so it is asked each time and not stored.
 */
#include "engine/controls/Selectable.h"

#include "engine/controls/Pointers.h"
#include "engine/input/Input.h"
#include "engine/widgets/FadeGroup.h"

namespace Brastel {

namespace {

void TellState(Object& object, ControlState state) {
    ForEachWidget(object, Widget::HEARS_STATE, [&](Widget& widget) { widget.OnControlState(state); });
    for (Object* child : object.Children()) {
        // Controls inside have a look of their own.
        if (!child->Get<Selectable>()) TellState(*child, state);
    }
}

}

// Climbs to the root; a single group that is switched off on the way is enough to refuse.
bool Selectable::IsInteractable() const {
    if (!interactable) return false;
    for (const Object* o = object; o; o = o->Parent()) {
        bool isOff = false;
        ForEachWidget(*o, Widget::LETS_THROUGH, [&](Widget& widget) {
            auto* group = dynamic_cast<FadeGroup*>(&widget);
            isOff |= group && !group->IsInteractable();
        });
        if (isOff) return false;
    }
    return true;
}

void Selectable::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    UpdateState();
}

void Selectable::UpdateState() {
    // A press that slides off the control looks normal but is kept, so it looks pressed again when
    // the pointer comes back.
    ControlState state{ControlState::NORMAL, LooksOn()};
    if (!IsInteractable()) {
        state.touch = ControlState::DISABLED;
    } else if (isPressed && isInside) {
        state.touch = ControlState::PRESSED;
    } else if (isInside) {
        state.touch = ControlState::HOVERED;
    }
    TellState(*object, state);
}

void Selectable::OnDisable() {
    // Otherwise it would still look pressed or hovered when it is enabled again.
    isPressed = isInside = false;
    Pointers& pointers = Pointers::Current();
    if (pointers.IsSelected(*this)) pointers.Select(nullptr);
}

void Selectable::OnPointerEnter(PointerEvent&) {
    isInside = true;
    UpdateState();
}

void Selectable::OnPointerExit(PointerEvent&) {
    isInside = false;
    UpdateState();
}

void Selectable::OnPointerDown(PointerEvent& event) {
    if (!event.IsPrimary() || !IsInteractable()) return;
    isPressed = true;
    UpdateState();
}

void Selectable::OnPointerUp(PointerEvent& event) {
    // Doesn't ask IsInteractable, so a control that was switched off during the press lets go as
    // well.
    if (!event.IsPrimary()) return;
    isPressed = false;
    UpdateState();
}

void Selectable::OnInput(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::KEY || !event.down || !IsInteractable()) return;
    if (event.key == Key::LEFT) OnMove(MoveDirection::LEFT);
    if (event.key == Key::RIGHT) OnMove(MoveDirection::RIGHT);
    if (event.key == Key::UP) OnMove(MoveDirection::UP);
    if (event.key == Key::DOWN) OnMove(MoveDirection::DOWN);
}

}
