// Tweens of where an element of the interface is and how large.
#pragma once

#include "engine/widgets/Rectangle.h"
#include "src/client/animation/Anim.h"

namespace Brastel {

class AnchoredPositionAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    Vector2 from, to;  // from its anchors

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(AnchoredPositionAnim, Anim, target, curve, from, to)

class AnchoredPositionXAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    float from = 0, to = 0;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(AnchoredPositionXAnim, Anim, target, curve, from, to)

class AnchoredPositionYAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    float from = 0, to = 0;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(AnchoredPositionYAnim, Anim, target, curve, from, to)

class SizeAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    Vector2 from, to;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(SizeAnim, Anim, target, curve, from, to)

class PivotAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    float from = 0, to = 1;
    bool yAxis = false;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(PivotAnim, Anim, target, curve, from, to, yAxis)

// The share of the room that is left over in a row or column.
class LayoutFlexibleSizeAnim final : public Anim {
public:
    Ref<Rectangle> target;
    Curve curve;
    float from = 0, to = 1;
    bool yAxis = false;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(LayoutFlexibleSizeAnim, Anim, target, curve, from, to, yAxis)

// Has the target laid out anew at every step.
class LayoutRebuildAnim final : public Anim {
public:
    Ref<Rectangle> target;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(LayoutRebuildAnim, Anim, target)

}
