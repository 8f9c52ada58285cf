/*
 * A slider in two dimensions, whose handle stands where the value lies between its limits. Pointer
 * positions become fractions of the container, then values, and Set clamps them, moves the handle
 * and tells listeners. The container is the handle's parent, so FindContainer must run after the
 * handle changes and before PlaceHandle.
 */
#include "src/client/ui/widgets/RectSlider.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/data/NumberText.h"

namespace Brastel {

REGISTER_COMPONENT(RectSlider)

namespace {

// Being squared, it stands for a distance of about 0.00001.
constexpr float SAME = 9.9999994e-11f;  // squared distance of two values that count as one

bool IsEmptyRange(float min, float max) {
    float least = 8 * std::numeric_limits<float>::denorm_min();
    // The tolerance grows with the limits. Its tiny floor makes 0 to 0 count as empty, which a
    // comparison with zero wouldn't.
    return std::abs(max - min) < std::max(1e-6f * std::max(std::abs(min), std::abs(max)), least);
}

}

Vector2 RectSlider::ClampValue(Vector2 input) const {
    auto clamp = [&](float v, float min, float max) {
        // With the limits reversed this gives `max`, where std::clamp would be undefined.
        v = std::min(std::max(v, min), max);
        return wholeNumbers ? RoundHalfEven(v) : v;
    };
    return {clamp(input.x, minValue.x, maxValue.x), clamp(input.y, minValue.y, maxValue.y)};
}

Vector2 RectSlider::Value() const {
    // Rounds again, since the stored value may date from before `wholeNumbers` was set.
    return wholeNumbers ? Vector2{RoundHalfEven(value.x), RoundHalfEven(value.y)} : value;
}

void RectSlider::Set(Vector2 input, bool sendCallback) {
    Vector2 fitting = ClampValue(input);
    // An unchanged value leaves the handle alone and raises nothing.
    if ((fitting - value).LengthSquared() < SAME) return;
    value = fitting;
    PlaceHandle();
    if (sendCallback) onValueChanged.Raise(value);
}

Vector2 RectSlider::NormalizedValue() const {
    if (IsEmptyRange(minValue.x, maxValue.x) && IsEmptyRange(minValue.y, maxValue.y)) return {};
    auto fraction = [](float v, float min, float max) {
        // Covers a single axis without range, which the check above lets through.
        return min == max ? 0 : std::clamp((v - min) / (max - min), 0.0f, 1.0f);
    };
    Vector2 shown = Value();
    return {fraction(shown.x, minValue.x, maxValue.x), fraction(shown.y, minValue.y, maxValue.y)};
}

void RectSlider::SetNormalizedValue(Vector2 fractions) {
    fractions = {std::clamp(fractions.x, 0.0f, 1.0f), std::clamp(fractions.y, 0.0f, 1.0f)};
    // A fraction of 0.25 between 10 and 30 gives 15.
    SetValue(minValue + fractions * (maxValue - minValue));
}

Vector2 RectSlider::StepSize() const { return wholeNumbers ? Vector2{1, 1} : (maxValue - minValue) * 0.1f; }

// --- The handle -------------------------------------------------------------------------------------------

void RectSlider::SetHandleRect(Rectangle* input) {
    if (handleRect == input) return;
    handleRect = input;
    FindContainer();
    PlaceHandle();
}

void RectSlider::FindContainer() {
    // The slider itself can't be its handle, or it would move itself about in its parent.
    if (handleRect && handleRect->object == object) handleRect = nullptr;
    container = handleRect ? handleRect->Parent() : nullptr;
}

void RectSlider::PlaceHandle() {
    if (!container) return;
    Anchors place = handleRect->Place();
    // Both anchors on one point move the handle without stretching it.
    place.min = place.max = NormalizedValue();
    handleRect->SetPlace(place);
}

void RectSlider::OnEnable() {
    Selectable::OnEnable();
    FindContainer();
    SetValueWithoutNotify(value);
    // Needed although the value was just set: Set returns early if it already fits, and the handle
    // would stay where it was.
    PlaceHandle();
}

// --- Input ------------------------------------------------------------------------------------------------

void RectSlider::OnPointerDown(PointerEvent& event) {
    if (!event.IsPrimary() || !IsInteractable()) return;
    Selectable::OnPointerDown(event);
    offset = {};
    Vector2 local;
    if (container && handleRect->FromScreen(event.position, local) && handleRect->Local().Contains(local)) {
        // Remembers where the handle was grabbed, so that it doesn't jump under the pointer when
        // the drag begins.
        offset = local;
    } else {
        UpdateFromPointer(event);
    }
}

void RectSlider::OnDrag(PointerEvent& event) {
    if (event.IsPrimary() && IsInteractable()) UpdateFromPointer(event);
}

void RectSlider::UpdateFromPointer(const PointerEvent& event) {
    Vector2 local;
    // Without an area there is nothing to divide by. Written this way, the test also turns away
    // sizes that are NaN.
    if (!container || !(container->Size().x > 0) || !(container->Size().y > 0)) return;
    if (!container->FromScreen(event.position, local)) return;
    // In a container from -100 to 100, a pointer at 50 that holds the handle at 10 gives 140 of
    // 200, a fraction of 0.7.
    Vector2 place = local - container->Local().Min() - offset;
    SetNormalizedValue({place.x / container->Size().x, place.y / container->Size().y});
}

void RectSlider::OnMove(MoveDirection direction) {
    if (!IsInteractable()) return;
    bool isLess = direction == MoveDirection::LEFT || direction == MoveDirection::DOWN;
    SetValue(Value() + (isLess ? -StepSize() : StepSize()));
}

}
