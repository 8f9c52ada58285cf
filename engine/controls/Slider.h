// A value to drag between two ends, or, without a handle, a bar that shows one.
//
// In a list it waits until the finger has moved, or is gone: who only scrolls changes nothing.
#pragma once

#include "engine/controls/Selectable.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

class ScrollView;

class Slider final : public Selectable {
public:
    Event<float> onChange;   // at every change while it is dragged
    Event<float> onRelease;  // the value at which it was let go

    float Value() const { return value; }
    float Maximum() const { return maximum; }
    void SetValue(float newValue);
    void SetValueWithoutNotify(float newValue);
    void SetWholeNumbers(bool value) { wholeNumbers = value; }  // from the next value on
    // Keeps a value that fits, and raises nothing. Both ends may be the same.
    void SetRange(float newMinimum, float newMaximum);

    void OnEnable() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    DESCRIBED_PRIVATELY(Slider)
    float Fitting(float wanted) const;
    void Follow(const PointerEvent& event);
    void ShowValue();

    float minimum = 0, maximum = 1, value = 0;
    bool wholeNumbers = false;
    Ref<Rectangle> fill;    // covers its parent from the left up to the value
    Ref<Rectangle> handle;  // moves along its parent
    float grip = 0;         // where on the handle the finger lies
    bool isHeld = false, isWaiting = false;
    Ref<ScrollView> list;  // has the drag
};
DESCRIBE_DERIVED(Slider, Selectable, minimum, maximum, value, wholeNumbers, fill, handle, onChange, onRelease)

}
