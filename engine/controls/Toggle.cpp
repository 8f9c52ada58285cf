/*
 * Switches toggles on and off, keeps the choices of one group exclusive and slides the knob of a
 * switch. A group keeps no list and no index: it searches the tree below its object at each
 * question, so the state lives in isOn of the toggles alone. Taps and Choose go through SetOn,
 * which lets Switch settle the states first and raises the events afterwards. The variants that
 * raise nothing end in Switch too.
 */
#include "engine/controls/Toggle.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"
#include "engine/widgets/Theme.h"

namespace Brastel {

REGISTER_COMPONENT(Toggle)
REGISTER_COMPONENT(ToggleGroup)
REGISTER_COMPONENT(Knob)

// --- Groups -----------------------------------------------------------------------------------------------

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> toggles;
    object->CollectInTree(toggles, true);
    // A toggle whose own search upwards meets another group, as in a nested list, doesn't count
    // here.
    std::erase_if(
        toggles, [&](Toggle* toggle) { return toggle->object->GetInParents<ToggleGroup>() != this; });
    return toggles;
}

Toggle* ToggleGroup::Chosen() const {
    const std::vector<Toggle*> toggles = Toggles();
    auto found = std::ranges::find_if(toggles, &Toggle::IsOn);
    return found == toggles.end() ? nullptr : *found;
}

int ToggleGroup::ChosenIndex() const {
    const std::vector<Toggle*> toggles = Toggles();
    auto found = std::ranges::find_if(toggles, &Toggle::IsOn);
    return found == toggles.end() ? -1 : int(found - toggles.begin());
}

// A negative index becomes a huge size_t, so at() throws for it too.
void ToggleGroup::Choose(int index) { Toggles().at(size_t(index))->SetOn(true); }

void ToggleGroup::ChooseWithoutNotify(int index) {
    if (index >= 0) return Toggles().at(size_t(index))->SetOnWithoutNotify(true);
    if (Toggle* toggle = Chosen()) toggle->SetOnWithoutNotify(false);
}

// --- Toggles ----------------------------------------------------------------------------------------------

Toggle* Toggle::Switch(bool value) {
    if (isOn == value) return nullptr;
    Toggle* other = nullptr;
    if (value) {
        // Asked before isOn changes: afterwards Chosen could find this toggle itself, and the old
        // choice would stay on.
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
    Ref<Toggle> self = this;
    // All switches stand as they shall before anybody hears of it.
    if (Toggle* other = Switch(value)) other->onChange.Raise(false);
    // The other toggle's handler may have set this one back or removed it; its own event would
    // then tell an outdated state.
    if (self && isOn == value) onChange.Raise(value);
    if (!self || !isOn || !value) return;
    if (auto* group = object->GetInParents<ToggleGroup>()) group->onChoose.Raise(group->ChosenIndex());
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (!event.IsPrimary() || !IsInteractable()) return;
    if (isOn && object->GetInParents<ToggleGroup>()) return;
    SetOn(!isOn);
}

// --- Switches ---------------------------------------------------------------------------------------------

void Knob::OnControlState(ControlState value) {
    // The first state comes without a slide: changeTime stays 0.
    if (value.isOn != isOn && !isNew) changeTime = GetClock().realTime;
    isOn = value.isOn;
    isNew = false;
}

void Knob::Draw(Painter& painter) {
    constexpr double SLIDE_TIME = 0.1;
    const float done = float(std::clamp((GetClock().realTime - changeTime) / SLIDE_TIME, 0.0, 1.0));
    const BoxStyle& look = Theme::Box("knob").For({ControlState::NORMAL, isOn});
    Rect place = Area().Local();
    // In an area of 60 by 30 the way is 30 long: 0.05 seconds after a change the knob stands at
    // 15, in either direction.
    place.x += (place.width - place.height) * (isOn ? done : 1 - done);
    place.width = place.height;
    painter.DrawBox(place, BoxLook::Plain(look.color, look.radius));
}

}
