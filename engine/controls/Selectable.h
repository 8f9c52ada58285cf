// The base of controls: what can be pressed, switched off and selected.
#pragma once

#include "engine/widgets/Widget.h"

namespace Brastel {

struct InputEvent;

enum class MoveDirection { LEFT, RIGHT, UP, DOWN };

class Selectable : public Widget {
public:
    // Whether it can be used: it and the groups around it are switched on.
    bool IsInteractable() const;
    void SetInteractable(bool value);
    bool IsPressed() const { return isPressed; }

    // Tells everything on it how it looks now.
    void UpdateState();

    virtual bool EditsText() const { return false; }
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    // Keys and texts, while it is selected.
    virtual void OnInput(const InputEvent& event);
    virtual void OnMove(MoveDirection) {}  // by an arrow key

    void OnEnable() override { UpdateState(); }
    void OnDisable() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    DESCRIBED_PRIVATELY(Selectable)
    virtual bool LooksOn() const { return false; }

private:
    bool interactable = true;
    bool isPressed = false, isInside = false;
};
DESCRIBE(Selectable, interactable)

}
