/*
 * Plays "Show", then "Hide", which deactivates the note for its next use.
 */
#include "src/client/ui/popups/ToastItems.h"

namespace Brastel {

void ToastItem::Show(const std::string& text) {
    label->SetText(text);
    animController->PlayAnimation("Show", false, [this] { animController->PlayAnimation("Hide", true); });
}

}
