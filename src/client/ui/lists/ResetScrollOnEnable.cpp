/*
 * Puts the ScrollView on the same object back to its configured position, at once or one frame
 * later; an axis whose flag is off keeps its place.
 */
#include "src/client/ui/lists/ResetScrollOnEnable.h"

namespace Brastel {

REGISTER_COMPONENT(ResetScrollOnEnable)

void ResetScrollOnEnable::ResetScroll() {
    auto* list = Get<ScrollView>();
    if (!list) return;
    if (resetVerticalPosition) list->SetVerticalPosition(verticalNormalizedPosition);
    if (resetHorizontalPosition) list->SetHorizontalPosition(horizontalNormalizedPosition);
}

void ResetScrollOnEnable::ResetScrollAfterDelay() { Run(ResetLater()); }

Routine ResetScrollOnEnable::ResetLater() {
    co_await NextFrame();
    ResetScroll();
}

}
