/*
 * Stores the object's scale once, then multiplies it in LateUpdate by the camera's half height
 * over the reference: 10 over 5 doubles it.
 */
#include "src/client/ui/ConstantScale.h"

#include "engine/object/Object.h"

namespace Brastel {

REGISTER_COMPONENT(ConstantScale)

void ConstantScale::OnEnable() {
    // Enabling it again would otherwise take an already multiplied scale as the start.
    if (initialized) return;
    startScale = object->LocalScale();
    initialized = true;
}

void ConstantScale::LateUpdate() {
    if (cameraRef) object->SetLocalScale(startScale * (cameraRef->HalfHeight() / referenceOrthographicSize));
}

}
