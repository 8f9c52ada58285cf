// Takes pictures of single objects: what stands around them isn't on the picture.
#pragma once

#include <span>

#include "engine/files/Picture.h"
#include "engine/renderers/Camera.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class CaptureController final : public Singleton<CaptureController> {
public:
    // A PNG that just holds all that the objects show, with `orthographicSizeOffset` around it.
    Bytes Capture(std::span<Object* const> targets, int width, int height, float orthographicSizeOffset);
    // The box around it, as it is drawn.
    static Bounds GetBounds(std::span<Object* const> targets);

private:
    DESCRIBED_PRIVATELY(CaptureController)

    Ref<Camera> cameraRef;  // sees only what is captured; its own object is inactive
};
DESCRIBE(CaptureController, cameraRef)

}
