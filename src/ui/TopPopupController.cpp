/*
 * Shows one text for DURATION and then hides itself. Show and Hide both stop running routines
 * first, so the timer of an earlier text can't close a later one.
 */
#include "src/ui/TopPopupController.h"

namespace Brastel {

REGISTER_COMPONENT(TopPopupController)

void TopPopupController::Show(const std::string& text) {
    isOpen = true;
    StopRoutines();
    animController->PlayAnimation("Open");
    label->SetText(text);
    CallAfterDelay(DURATION, [this] { Hide(); });
}

void TopPopupController::Hide() {
    isOpen = false;
    StopRoutines();
    animController->PlayAnimation("Close", true);
}

}
