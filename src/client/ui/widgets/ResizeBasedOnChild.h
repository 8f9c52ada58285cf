// Takes over the size that an element in it wants, within bounds. For elements whose own size nothing else
// settles; SizeFitter does the same for an element and what it holds itself.
#pragma once

#include "engine/widgets/Rectangle.h"

namespace Brastel {

class ResizeBasedOnChild final : public Component {
public:
    void UpdateSize();  // once the content has changed

private:
    DESCRIBED_PRIVATELY(ResizeBasedOnChild)

    Ref<Rectangle> targetTransform;
    Vector2 width, height;  // the least and the most; 0 0 leaves that side alone
};
DESCRIBE(ResizeBasedOnChild, targetTransform, width, height)

}
