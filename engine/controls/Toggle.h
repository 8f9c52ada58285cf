// A switch, a tab, a choice: on or off.
//
// Toggles below an object with a ToggleGroup are choices of one list: at most one is on, and a tap on it
// leaves it on.
#pragma once

#include "engine/controls/Selectable.h"

namespace Brastel {

class Toggle final : public Selectable {
public:
    Event<bool> onChange;  // the new state; also for the one that another choice switches off

    bool IsOn() const { return isOn; }
    void SetOn(bool value);
    // Raises no event. What a handler of onChange sets this way is final.
    void SetOnWithoutNotify(bool value);

    void OnPointerClick(PointerEvent& event) override;

protected:
    bool LooksOn() const override { return isOn; }

private:
    DESCRIBED_PRIVATELY(Toggle)
    friend class ToggleGroup;
    // Switches and answers which other choice went off for it.
    Toggle* Switch(bool value);

    bool isOn = false;
};
DESCRIBE_DERIVED(Toggle, Selectable, isOn, onChange)

class ToggleGroup final : public Component {
public:
    // The player, or code with SetOn, chose another one: its place among the toggles of the group.
    Event<int> onChoose;

    // The choice that is on, or null; and its place, or -1.
    Toggle* Chosen() const;
    int ChosenIndex() const;
    void Choose(int index);               // raises the event when it is another one
    void ChooseWithoutNotify(int index);  // -1: none

private:
    std::vector<Toggle*> Toggles() const;
};
DESCRIBE(ToggleGroup, onChoose)

// The part of a switch that slides to the right when it is on.
class Knob final : public Widget {
public:
    void Draw(Painter& painter) override;
    void OnControlState(ControlState value) override;

private:
    bool isOn = false, isNew = true;
    double changeTime = 0;
};

}
