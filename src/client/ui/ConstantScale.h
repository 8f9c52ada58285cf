// Keeps a marker in the world as large on the screen however far the camera zooms.
#pragma once

#include "engine/object/Component.h"
#include "engine/renderers/Camera.h"

namespace Brastel {

class ConstantScale final : public Component {
public:
    Ref<Camera> cameraRef;
    float referenceOrthographicSize = 5;  // half the height of the view at which the object has its own scale

    void OnEnable() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(ConstantScale)

    // Its own scale. Described, so that a copy doesn't take the scale of the moment for it.
    Vector3 startScale;
    bool initialized = false;
};
DESCRIBE(ConstantScale, cameraRef, referenceOrthographicSize, startScale, initialized)

}
