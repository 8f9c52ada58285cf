// Tweens of any object: its place, angle and scale, and whether it is there at all.
#pragma once

#include "src/client/animation/Anim.h"

namespace Brastel {

class PositionAnim final : public Anim {
public:
    Ref<Object> target;
    Curve curve;
    Vector3 from, to;
    bool localPosition = false;  // of its parent's space, not the world's

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(PositionAnim, Anim, target, curve, from, to, localPosition)

// Shakes the target about its parent's origin.
class PositionNoiseAnim final : public Anim {
public:
    Ref<Object> target;
    Curve curve;
    float from = 0, to = 0;  // how far, at most

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(PositionNoiseAnim, Anim, target, curve, from, to)

class RotationAnim final : public Anim {
public:
    Ref<Object> target;
    Curve curve;
    Vector3 from, to;  // degrees about each axis
    bool localRotation = false;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(RotationAnim, Anim, target, curve, from, to, localRotation)

class ScaleAnim final : public Anim {
public:
    Ref<Object> target;
    Curve curve;
    Vector3 from{1, 1, 1}, to{1, 1, 1};

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(ScaleAnim, Anim, target, curve, from, to)

// There while the curve is above 0.
class SetActiveAnim final : public Anim {
public:
    Ref<Object> target;
    Curve curve;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(SetActiveAnim, Anim, target, curve)

}
