// Motions that run by themselves: a property of the own object follows a curve from its first frame on.
//
//     <AnimateRotation offset="0 0 360" curve="0 0 1 1, 1 1 1 1, REPEAT" duration="8"/>
//
// The curve says what happens after its last key: hold, repeat or swing. The time line goes on while the
// object is hidden.
#pragma once

#include "engine/data/Curve.h"
#include "engine/object/Object.h"

namespace Brastel {

class FreeMotion : public Component {
public:
    float duration = 1;  // seconds for one unit of the curve
    Curve curve;
    bool useTimeScale = true;
    bool resetOnDisable = false;  // to the state before the first frame

    void OnStart() final;
    void Update() final;
    void OnDisable() final;
    void MoveFromHere() { Remember(); }  // once somebody else has changed what it moves

protected:
    virtual void Remember() = 0;      // the state before the first frame
    virtual void Apply(float k) = 0;  // that state and k times the offset; at 0 that state exactly

private:
    double Now() const;

    double startTime = 0;
    bool initialized = false;
};
DESCRIBE(FreeMotion, duration, curve, useTimeScale, resetOnDisable)

class AnimatePosition final : public FreeMotion {
public:
    Vector3 offset;  // in its parent's space

private:
    void Remember() override { startPosition = object->LocalPosition(); }
    void Apply(float k) override { object->SetLocalPosition(startPosition + offset * k); }

    Vector3 startPosition;
};
DESCRIBE_DERIVED(AnimatePosition, FreeMotion, offset)

class AnimateAnchoredPosition final : public FreeMotion {
public:
    Vector2 offset;

private:
    void Remember() override;
    void Apply(float k) override;

    Vector2 startPosition;
};
DESCRIBE_DERIVED(AnimateAnchoredPosition, FreeMotion, offset)

class AnimateRotation final : public FreeMotion {
public:
    Vector3 offset;  // degrees about each axis

private:
    void Remember() override { startRotation = object->LocalEuler(); }
    void Apply(float k) override { object->SetLocalEuler(startRotation + offset * k); }

    Vector3 startRotation;
};
DESCRIBE_DERIVED(AnimateRotation, FreeMotion, offset)

class AnimateScale final : public FreeMotion {
public:
    Vector3 offset;

private:
    void Remember() override { startScale = object->LocalScale(); }
    void Apply(float k) override { object->SetLocalScale(startScale + offset * k); }

    Vector3 startScale;
};
DESCRIBE_DERIVED(AnimateScale, FreeMotion, offset)

class AnimateImageAlpha final : public FreeMotion {
public:
    float offset = 0;

private:
    void Remember() override;
    void Apply(float k) override;

    float startAlpha = 1;
};
DESCRIBE_DERIVED(AnimateImageAlpha, FreeMotion, offset)

class AnimateSpriteAlpha final : public FreeMotion {
public:
    float offset = 0;

private:
    void Remember() override;
    void Apply(float k) override;

    float startAlpha = 1;
};
DESCRIBE_DERIVED(AnimateSpriteAlpha, FreeMotion, offset)

}
