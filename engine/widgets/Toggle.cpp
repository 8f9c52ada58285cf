/*
 * Switches toggles on and off; turning one on also turns off the one that its ToggleGroup finds
 * on. Both states change first, then handlers are told: those of the toggle that went off, then
 * those of the one that went on.
 */
#include "engine/widgets/Toggle.h"

namespace Brastel {

REGISTER_COMPONENT(Toggle)
REGISTER_COMPONENT(ToggleGroup)

Toggle* ToggleGroup::Chosen() const {
    std::vector<Toggle*> toggles;
    object->CollectInTree(toggles, true);
    for (Toggle* toggle : toggles) {
        if (toggle->IsOn()) return toggle;
    }
    return nullptr;
}

Toggle* Toggle::Switch(bool value) {
    if (isOn == value) return nullptr;
    Toggle* other = nullptr;
    if (value) {
        // Asked before isOn changes, or the group could find this toggle itself.
        if (auto* group = object->GetInParents<ToggleGroup>()) other = group->Chosen();
    }
    isOn = value;
    UpdateState();
    if (other) {
        other->isOn = false;
        other->UpdateState();
    }
    return other;
}

void Toggle::SetOnWithoutNotify(bool value) { Switch(value); }

void Toggle::SetOn(bool value) {
    if (isOn == value) return;
    // Handlers of the other toggle may destroy this one or switch it back; its own are then not
    // called.
    Ref<Toggle> self = this;
    // All switches stand as they shall before anybody hears of it.
    if (Toggle* other = Switch(value)) other->onChange.Raise(false);
    if (self && isOn == value) onChange.Raise(value);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (!event.IsPrimary() || !IsInteractable()) return;
    // A click can't turn off the chosen toggle of a group; SetOn(false) still can.
    if (isOn && object->GetInParents<ToggleGroup>()) return;
    SetOn(!isOn);
}

}
