// Pans and zooms the camera of a trial by the rules of the game's free camera: a finger drags the view, two
// pinch it, the wheel zooms. It goes as near and as far as one likes.
#pragma once

#include "src/client/render/GameCamera.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"

namespace Brastel {

class CameraMovementHandler final : public Component {
public:
    void ResetCamera();  // to where it was at the start

    void OnCreate() override;
    void OnStart() override { ResetCamera(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(CameraMovementHandler)

    Ref<PointerHandlerZone> pointerHandlerZone;
    Ref<GameCamera> cameraRef;
};
DESCRIBE(CameraMovementHandler, pointerHandlerZone, cameraRef, ResetCamera)

}
