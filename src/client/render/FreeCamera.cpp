/*
 * Turns presses, drags and scrolling into a position and half a height, which ShowView writes to
 * the owner's object and camera. Drags are calculated from what was stored when a finger went
 * down, not added up from event to event, so rounding doesn't pile up. While the mode isn't NONE
 * the owner leaves the object and the camera alone.
 */
#include "src/client/render/FreeCamera.h"

#include <algorithm>
#include <cmath>

#include "src/client/render/GameCamera.h"
#include "src/shared/core/MathUtils.h"

namespace Brastel {

void FreeCamera::Start(bool resetToCurrentView) {
    if (IsOn()) return;
    mode = FreeCameraMode::PAN;
    if (resetToCurrentView || !isInitialized) {
        position = owner.Position();
        orthographicSize = resetToCurrentView ? owner.OrthographicSize() : DEFAULT_ORTHOGRAPHIC_SIZE;
        isInitialized = true;
    }
    ShowView();
}

void FreeCamera::Stop() {
    if (!IsOn()) return;
    // Must come before the owner's ShowView, which returns at once while this camera is on.
    mode = FreeCameraMode::NONE;
    primary.isDown = secondary.isDown = false;
    owner.ShowView();
}

void FreeCamera::ShowView() {
    owner.GetObject().SetPosition(Vector3(position.x, position.y, 0));
    if (owner.camera) owner.camera->SetHalfHeight(orthographicSize);
}

void FreeCamera::OnPointerDown(const PointerEvent& event) {
    if (!primary.isDown) {
        primary = {true, event.pointer, event.position, event.position};
        startOrthographicSize = orthographicSize;
        startPosition = position;
        // OnPointerUp keeps ZOOM when the first of two fingers leaves. If the primary one is
        // pressed again, the pinch goes on from the new distance without a jump in size.
        startDistance = std::max((event.position - secondary.now).Length(), 1.0f);  // in a pinch that goes on
        return;
    }
    // A second finger starts a pinch only while the first one still lies where it was pressed;
    // once that has been dragged, the gesture stays a pan.
    bool hasMoved = (primary.now - primary.start).LengthSquared() >= 1e-10f;
    if (secondary.isDown || mode != FreeCameraMode::PAN || hasMoved) return;
    secondary = {true, event.pointer, event.position, event.position};
    startDistance = std::max((primary.start - event.position).Length(), 1.0f);
    startOrthographicSize = orthographicSize;
    mode = FreeCameraMode::ZOOM;
}

void FreeCamera::OnPointerUp(const PointerEvent& event) {
    if (!IsValidPointer(event)) return;
    if (mode == FreeCameraMode::ZOOM && (!primary.isDown || !secondary.isDown)) mode = FreeCameraMode::PAN;
    (primary.isDown && event.pointer == primary.id ? primary : secondary).isDown = false;
}

void FreeCamera::OnDrag(const PointerEvent& event) {
    if (!IsValidPointer(event)) return;
    (primary.isDown && event.pointer == primary.id ? primary : secondary).now = event.position;
    if (mode == FreeCameraMode::ZOOM) {
        float distance = std::max((primary.now - secondary.now).Length(), 1.0f);
        // Fingers that go from 100 to 200 pixels apart turn a half height of 20 into 10. Both
        // distances are at least 1, so the division can't fail.
        ApplyZoom((primary.now + secondary.now) * 0.5f, startOrthographicSize * startDistance / distance);
    } else if (mode == FreeCameraMode::PAN) {
        // Both places are looked up in the same view, so only their difference counts. The view
        // goes against the finger, and the world seems to stick to it.
        position = GetWorldPos(primary.start) - GetWorldPos(event.position) + startPosition;
        ShowView();
    }
}

// Touchpads send a notch in many small parts, and some that go to the side.
void FreeCamera::OnScroll(const PointerEvent& event) {
    const float notches = event.scroll.y;
    // Powers make the parts of a notch add up: two halves give 0.9, just as one whole does.
    // Without notches the factor is 1.
    ApplyZoom(event.position, orthographicSize * std::pow(notches > 0 ? 0.9f : 1.1f, std::abs(notches)));
}

bool FreeCamera::IsValidPointer(const PointerEvent& event) const {
    return (primary.isDown && event.pointer == primary.id) ||
           (secondary.isDown && event.pointer == secondary.id);
}

Vector2 FreeCamera::GetWorldPos(Vector2 screenPosition) const {
    return owner.camera ? owner.camera->ScreenToWorld(screenPosition) : Vector2();
}

void FreeCamera::ApplyZoom(Vector2 screenPosition, float size) {
    // The first ShowView has to come before the second lookup, which needs the new size. The
    // difference between the lookups is how far the world slipped under the place, and the second
    // ShowView takes that back.
    Vector2 before = GetWorldPos(screenPosition);
    orthographicSize = MathUtils::Clamp(size, smallestSize, largestSize);
    ShowView();
    position = position + (before - GetWorldPos(screenPosition));
    ShowView();
}

}
