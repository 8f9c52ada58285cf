/*
 * Adds the newest note at the end of the list and sends the other active ones out through Skip.
 */
#include "src/client/ui/popups/StepToast.h"

namespace Brastel {

REGISTER_COMPONENT(StepToast)
REGISTER_COMPONENT(StepToastItem)

void StepToastItem::Skip() {
    // A note that is already leaving goes on undisturbed; further notes would otherwise restart
    // its "Hide" again and again.
    if (animController->LastAnimation() != "Hide") animController->PlayAnimation("Hide", true);
}

void StepToast::OnCreate() {
    toastItems.Find(*object);
    if (toastItems.IsEmpty()) Log::Error("StepToast found no instances of StepToastItem");
}

void StepToast::Show(const std::string& text) {
    if (toastItems.IsEmpty()) return;
    StepToastItem& newest = toastItems.TakeFree();
    newest.object->SetChildIndex(int(toastItems.Parent().Children().size()));
    newest.Show(text);
    for (const Ref<StepToastItem>& item : toastItems) {
        if (item != &newest && item->object->IsActive()) item->Skip();
    }
}

}
