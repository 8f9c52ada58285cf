// Something to press.
#pragma once

#include "engine/controls/Selectable.h"

namespace Brastel {

class Button final : public Selectable {
public:
    Event<> onClick;

    void OnPointerClick(PointerEvent& event) override;
};
DESCRIBE_DERIVED(Button, Selectable, onClick)

// Fires while an element is held, on a button, a row or anything else. The press then makes no click.
class LongPress final : public Widget {
public:
    static constexpr double DELAY = 0.5;  // seconds of real time

    Event<> onLongPress;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    Routine Wait();

    RoutineHandle waiting;
    bool fired = false;
};
DESCRIBE(LongPress, onLongPress)

}
