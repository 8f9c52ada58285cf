// A slider with two values at once: the square of saturation and brightness.
#pragma once

#include "engine/controls/Selectable.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

class RectSlider final : public Selectable {
public:
    Event<Vector2> onValueChanged;

    Vector2 Value() const;
    void SetValue(Vector2 input) { Set(input, true); }
    void SetValueWithoutNotify(Vector2 input) { Set(input, false); }
    // As fractions of the ranges; 0 where a range is empty.
    Vector2 NormalizedValue() const;
    void SetNormalizedValue(Vector2 fractions);
    Vector2 StepSize() const;  // of the arrow keys

    Vector2 MinValue() const { return minValue; }
    Vector2 MaxValue() const { return maxValue; }
    void SetMinValue(Vector2 input) { Change(minValue, input); }
    void SetMaxValue(Vector2 input) { Change(maxValue, input); }
    void SetWholeNumbers(bool input) { Change(wholeNumbers, input); }
    void SetHandleRect(Rectangle* input);

    void OnEnable() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnMove(MoveDirection direction) override;

private:
    DESCRIBED_PRIVATELY(RectSlider)

    template <class T>
    void Change(T& field, T input) {
        if (field == input) return;
        field = input;
        Set(value, true);
        PlaceHandle();
    }
    Vector2 ClampValue(Vector2 input) const;
    void Set(Vector2 input, bool sendCallback);
    void FindContainer();
    void PlaceHandle();
    void UpdateFromPointer(const PointerEvent& event);

    Ref<Rectangle> handleRect;
    Vector2 minValue{0, 0}, maxValue{1, 1}, value{0, 0};
    bool wholeNumbers = false;
    Ref<Rectangle> container;  // the handle's parent, in which it moves
    Vector2 offset;            // where the drag took hold of the handle
};
DESCRIBE_DERIVED(RectSlider, Selectable, handleRect, minValue, maxValue, value, wholeNumbers, onValueChanged)

}
