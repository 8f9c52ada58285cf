/*
 * Counts presses that follow each other quickly, and raises the event when the last of them is
 * released.
 */
#include "src/client/ui/widgets/MultiTapButton.h"

#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(MultiTapButton)

void MultiTapButton::OnPointerDown(PointerEvent&) {
    double now = GetClock().realTime;
    bool isNew = multiTapCount == 0 || now - multiTapTime > MULTI_TAP_DELAY;
    multiTapCount = isNew ? 1 : multiTapCount + 1;
    multiTapTime = now;
}

void MultiTapButton::OnPointerUp(PointerEvent& event) {
    // Only the exact count fires: with two taps wanted, a quick third press does nothing.
    if (multiTapCount != totalTapCount) return;
    event.mayClick = false;
    onMultiTap.Raise();
}

}
