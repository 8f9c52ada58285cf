/*
 * Clamps the length the target wants to the bounds of each axis, then reports it as a wish to the
 * layout or sets it on its own rectangle.
 */
#include "src/client/ui/widgets/ResizeBasedOnChild.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(ResizeBasedOnChild)

float ResizeBasedOnChild::Length(Axis axis) const {
    const Vector2 range = RangeOn(axis);
    // With bounds 100 and 300, a wish of 450 gives 300.
    return std::min(std::max(targetTransform->Wish(axis).preferred, range.x), range.y);
}

void ResizeBasedOnChild::UpdateSize() {
    auto* area = Rectangle::Of(*object);
    if (!targetTransform || !area) return;
    for (const Axis axis : {Axis::X, Axis::Y}) {
        if (RangeOn(axis) != Vector2()) area->SetLength(axis, Length(axis));
    }
}

SizeWish ResizeBasedOnChild::Measure(Axis axis) {
    if (!targetTransform || RangeOn(axis) == Vector2()) return {};
    return {RangeOn(axis).x, Length(axis), 0};
}

}
