/*
 * Sets an object's place, angle, scale or presence from the curve's value at the given progress;
 * without a target nothing happens. Except for the noise, the same progress gives the same result.
 */
#include "src/client/animation/TransformAnims.h"

#include <algorithm>

#include "engine/base/Random.h"

namespace Brastel {

REGISTER_COMPONENT(PositionAnim)
REGISTER_COMPONENT(PositionNoiseAnim)
REGISTER_COMPONENT(RotationAnim)
REGISTER_COMPONENT(ScaleAnim)
REGISTER_COMPONENT(SetActiveAnim)

void PositionAnim::Animate(float progress) {
    if (!target) return;
    Vector3 position = Mix(from, to, curve.At(progress));
    localPosition ? target->SetLocalPosition(position) : target->SetPosition(position);
}

void PositionNoiseAnim::Animate(float progress) {
    if (!target) return;
    Vector3 position;
    // At progress 0 the target rests at its parent's origin. Later each step draws a new place
    // within the reach: from 0 to 10, a curve at 0.5 allows -5 to 5 on x and y.
    if (progress > 0) {
        float reach = Mix(from, to, std::clamp(curve.At(progress), 0.0f, 1.0f));
        position.x = Random::Float(-reach, reach);
        position.y = Random::Float(-reach, reach);
    }
    target->SetLocalPosition(position);
}

void RotationAnim::Animate(float progress) {
    if (!target) return;
    Vector3 angles = Mix(from, to, curve.At(progress));
    target->SetLocalEuler(angles);
    // Comes second, as it replaces only the angle about z.
    if (!localRotation) target->SetAngle(angles.z);
}

void ScaleAnim::Animate(float progress) {
    if (target) target->SetLocalScale(Mix(from, to, curve.At(progress)));
}

void SetActiveAnim::Animate(float progress) {
    if (target) target->SetActive(curve.At(progress) > 0);
}

}
