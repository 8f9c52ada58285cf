/*
 * Turns pointer events into a click for a button, or into a long press once a routine has waited
 * out the delay.
 */
#include "engine/controls/Button.h"

namespace Brastel {

REGISTER_COMPONENT(Button)
REGISTER_COMPONENT(LongPress)

void Button::OnPointerClick(PointerEvent& event) {
    if (event.IsPrimary() && IsInteractable()) onClick.Raise();
}

void LongPress::OnPointerDown(PointerEvent& event) {
    if (!event.IsPrimary()) return;
    waiting.Stop();
    fired = false;
    waiting = Run(Wait());
}

Routine LongPress::Wait() {
    co_await RealSeconds(DELAY);
    fired = true;
    onLongPress.Raise();
}

void LongPress::OnPointerUp(PointerEvent& event) {
    waiting.Stop();
    // The up is sent before the click is decided, so this still prevents it.
    if (fired) event.mayClick = false;
}

void LongPress::OnPointerExit(PointerEvent&) { waiting.Stop(); }

}
