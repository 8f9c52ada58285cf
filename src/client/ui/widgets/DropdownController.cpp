/*
 * At a click, goes through the toggles in the dropdown's list and lets only those be chosen whose
 * index isn't in `indexesToDisable`.
 */
#include "src/client/ui/widgets/DropdownController.h"

#include <algorithm>

#include "engine/controls/Dropdown.h"
#include "engine/controls/Toggle.h"

namespace Brastel {

REGISTER_COMPONENT(DropdownController)

void DropdownController::OnPointerClick(PointerEvent&) {
    auto* dropdown = Get<Dropdown>();
    if (!dropdown || !dropdown->List()) return;
    std::vector<Toggle*> toggles;
    dropdown->List()->CollectInTree(toggles, true);
    // The first one is the hidden design of the others.
    for (int n = 1; n < int(toggles.size()); ++n) {
        // Toggle 1 is option 0, hence the n - 1.
        toggles[size_t(n)]->SetInteractable(
            std::ranges::find(indexesToDisable, n - 1) == indexesToDisable.end());
    }
}

}
