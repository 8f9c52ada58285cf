/*
 * Shifts layers by a share of the camera's place, taken as it is drawn in the frame. GameParallax
 * hands offset and scale to SmoothMotion and leaves the object's position alone, while Parallax
 * moves the object itself, step by step from the last camera place it stored.
 */
#include "src/shared/graphics/Parallax.h"

#include <utility>

#include "engine/renderers/SmoothMotion.h"

namespace Brastel {

REGISTER_COMPONENT(GameParallax)
REGISTER_COMPONENT(Parallax)

namespace {

constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 18;

// Where the camera is drawn from in this frame: between the steps it moves too.
Vector2 Place(const Camera& camera) { return SmoothMotion::DrawnMatrix(camera.GetObject()).origin.XY(); }

}

void GameParallax::Initialize(Ref<Camera> followed, Vector2 factor, bool keepsSize) {
    cameraRef = followed;
    parallaxFactor = factor;
    fixedSize = keepsSize;
    object->GetOrAdd<SmoothMotion>();  // before its objects move, as theirs build on it
}

void GameParallax::OnDisable() {
    if (auto* motion = Get<SmoothMotion>()) motion->SetOffset({});
}

void GameParallax::LateUpdate() {
    if (!cameraRef) return;
    Vector2 camera = Place(*cameraRef);
    // With a fixed size, a half height of 9 gives a scale of 0.5.
    Get<SmoothMotion>()->SetOffset(
        {camera.x * parallaxFactor.x, camera.y * parallaxFactor.y},
        fixedSize ? cameraRef->HalfHeight() / DEFAULT_ORTHOGRAPHIC_SIZE : 1);
}

void Parallax::Initialize() {
    if (cameraRef) startOrthographicSize = cameraRef->HalfHeight();
    startPos = object->Position();
    startScale = object->LocalScale();
    initialized = true;
}

void Parallax::ApplyDelta(Vector2 delta) {
    Vector3 place = object->Position();
    object->SetPosition(
        Vector3(place.x + delta.x * parallaxFactor.x, place.y + delta.y * parallaxFactor.y, place.z));
}

// Around the middle of the view, as its size alone would let it grow out of its place.
void Parallax::ApplyZoom(float newZoom) {
    const Vector3 place = object->Position();
    // The exchange stores the new zoom, which the scale below needs. From 1 to 1.5, what stood 4
    // from the camera stands 6 from it.
    const float change = newZoom / std::exchange(zoom, newZoom);
    object->SetPosition(Vector3(
        lastCameraPos.x + (place.x - lastCameraPos.x) * change,
        lastCameraPos.y + (place.y - lastCameraPos.y) * change, place.z));
    object->SetLocalScale(Vector3(startScale.x * zoom, startScale.y * zoom, startScale.z));
}

void Parallax::OnEnable() {
    if (!initialized) Initialize();
    if (!cameraRef) return;
    // Back to the start first, then the camera's whole way from the origin as one delta, so that
    // enabling again doesn't add up shifts.
    object->SetPosition(startPos);
    zoom = 1;
    lastCameraPos = Place(*cameraRef);
    ApplyDelta(lastCameraPos);
}

void Parallax::LateUpdate() {
    if (!cameraRef) return;
    Vector2 camera = Place(*cameraRef);
    ApplyDelta(camera - lastCameraPos);
    // Before the zoom, which takes this as the middle of the view.
    lastCameraPos = camera;
    if (ignoreOrthographicSize) ApplyZoom(cameraRef->HalfHeight() / startOrthographicSize);
}

}
