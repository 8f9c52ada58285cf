/*
 * Passes a change of a group's interactable flag on to the controls in its tree, which then update
 * their state.
 */
#include "engine/widgets/FadeGroup.h"

#include "engine/controls/Selectable.h"

namespace Brastel {

REGISTER_COMPONENT(FadeGroup)
REGISTER_COMPONENT(ClipArea)

void FadeGroup::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    std::vector<Selectable*> controls;
    object->CollectInTree(controls);
    for (Selectable* control : controls) control->UpdateState();
}

}
