// Takes over the size that an element in it wants, within bounds: a list is as high as its rows, up to where
// it begins to scroll. In a layout group this is what it wants; elsewhere UpdateSize sets it. SizeFitter does
// the same for an element and what it holds itself.
#pragma once

#include "engine/widgets/Rectangle.h"

namespace Brastel {

class ResizeBasedOnChild final : public Widget {
public:
    SizeWish Measure(Axis axis) override;
    void UpdateSize();  // once the content has changed

private:
    DESCRIBED_PRIVATELY(ResizeBasedOnChild)
    Vector2 RangeOn(Axis axis) const { return axis == Axis::X ? width : height; }
    float Length(Axis axis) const;

    Ref<Rectangle> targetTransform;
    Vector2 width, height;  // the least and the most; 0 0 leaves that side alone
};
DESCRIBE(ResizeBasedOnChild, targetTransform, width, height)

}
