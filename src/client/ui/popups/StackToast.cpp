/*
 * Takes a free note, puts it first among its siblings and hides those beyond the limit, which
 * makes them free again.
 */
#include "src/client/ui/popups/StackToast.h"

namespace Brastel {

REGISTER_COMPONENT(StackToast)
REGISTER_COMPONENT(StackToastItem)

void StackToast::OnCreate() {
    toastItems.Find(*object);
    if (toastItems.IsEmpty()) Log::Error("StackStepToast found no instances of StackStepToastItem");
}

void StackToast::Show(const std::string& text) {
    if (toastItems.IsEmpty()) return;
    StackToastItem& item = toastItems.TakeFree();
    item.object->SetChildIndex(0);
    item.Show(text);
    // Hiding one may change the list.
    std::span<Object* const> children = toastItems.Parent().Children();
    std::vector<Object*> notes(children.begin(), children.end());
    // With a limit of 5 and 7 children, those at indices 5 and 6 are hidden.
    for (size_t n = size_t(maxConcurrentToasts); n < notes.size(); ++n) notes[n]->SetActive(false);
}

}
