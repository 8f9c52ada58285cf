#include "src/client/ui/widgets/ResizeBasedOnChild.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(ResizeBasedOnChild)

void ResizeBasedOnChild::UpdateSize() {
    auto* area = Rectangle::Of(*object);
    if (!targetTransform || !area) return;
    for (auto [axis, range] : {std::pair(Axis::X, width), std::pair(Axis::Y, height)}) {
        if (range == Vector2()) continue;
        area->SetLength(axis, std::min(std::max(targetTransform->Wish(axis).preferred, range.x), range.y));
    }
}

}
