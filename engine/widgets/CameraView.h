// What a camera sees, as a part of the interface. The camera's own object may be inactive.
#pragma once

#include "engine/renderers/Camera.h"
#include "engine/widgets/Widget.h"

namespace Brastel {

class CameraView final : public Widget {
public:
    void SetCamera(Camera* value) { camera = value; }

    void Draw(Painter& painter) override;

private:
    DESCRIBED_PRIVATELY(CameraView)

    Ref<Camera> camera;
    float radius = 0;  // of its corners
};
DESCRIBE(CameraView, camera, radius)

}
