/*
 * Forwards the pointer events of a zone to the free camera inside a GameCamera, which does the
 * panning and zooming. OnCreate fixes the starting view and the zoom limits, and OnStart then
 * starts the free camera by way of ResetCamera. The event handlers live from OnEnable to
 * OnDisable.
 */
#include "src/features/debug/trials/CameraMovementHandler.h"

namespace Brastel {

REGISTER_COMPONENT(CameraMovementHandler)

namespace {

constexpr float SMALLEST_VIEW = 1e-3f, LARGEST_VIEW = 1e6f;  // beyond, places on the screen are all the same

}

// The trial's own view is the one to come back to.
void CameraMovementHandler::OnCreate() {
    // Size and position are both read before either is set, so the view handed over is the one the
    // trial came with.
    const float halfHeight = cameraRef->camera->HalfHeight();
    const Vector2 position = cameraRef->GetObject().Position().XY();
    cameraRef->SetOrthographicSize(halfHeight);
    cameraRef->SetPosition(position);
    cameraRef->free.SetReach(SMALLEST_VIEW, LARGEST_VIEW);
}

void CameraMovementHandler::ResetCamera() {
    // A running free camera is stopped first, so that a reset always begins with a fresh start.
    cameraRef->free.Stop();
    cameraRef->free.Start(true);
}

void CameraMovementHandler::OnEnable() {
    // The handlers are added under `this`, the key by which OnDisable removes them. They refer to
    // the camera itself and not to a local copy, so they stay valid after this method returns.
    PointerHandlerZone& zone = *pointerHandlerZone;
    FreeCamera& camera = cameraRef->free;
    zone.onPointerHandlerDown.Add(this, [&](PointerEvent& event) { camera.OnPointerDown(event); });
    zone.onPointerHandlerUp.Add(this, [&](PointerEvent& event) { camera.OnPointerUp(event); });
    zone.onPointerHandlerDrag.Add(this, [&](PointerEvent& event) { camera.OnDrag(event); });
    zone.onPointerHandlerScroll.Add(this, [&](PointerEvent& event) { camera.OnScroll(event); });
}

void CameraMovementHandler::OnDisable() {
    // The zone may already be gone, and then there is nothing to remove handlers from.
    if (!pointerHandlerZone) return;
    for (auto* event :
         {&pointerHandlerZone->onPointerHandlerDown, &pointerHandlerZone->onPointerHandlerUp,
          &pointerHandlerZone->onPointerHandlerDrag, &pointerHandlerZone->onPointerHandlerScroll}) {
        event->RemoveAll(this);
    }
}

}
