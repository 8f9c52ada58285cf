#include "src/client/render/GameCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Painter.h"
#include "engine/draw/Window.h"
#include "engine/object/Runtime.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(GameCamera)
REGISTER_COMPONENT(SnapFollowCamera)

namespace {

constexpr float SMALLEST_VIEW = 0.01f;  // whatever a script asks for
constexpr float FLY_IN_DURATION = 2, FLY_IN_HEIGHT = 5, ZOOM_OUT_DURATION = 0.3f;

Vector2 Between(Vector2 from, Vector2 to, float share) {
    return from + (to - from) * MathUtils::Clamp(share, 0.0f, 1.0f);
}

// Into the range, or to its middle when it is the wrong way round.
float Into(float value, float min, float max) {
    if (min > max) min = max = (min + max) / 2;
    return MathUtils::Clamp(value, min, max);
}

}

void GameCamera::SetPosition(Vector2 value) {
    if (!value.IsFinite()) return;
    currentPosition = value;
    ShowView();
}

void GameCamera::SetOrthographicSize(float value) {
    currentOrthographicSize = value;
    ShowView();
}

void GameCamera::SetOrthographicSizeFactor(float value) {
    currentOrthographicSizeFactor = value;
    ShowView();
}

void GameCamera::ShowView() {
    if (free.IsOn()) return;
    object->SetPosition(Vector3(currentPosition.x, currentPosition.y, 0));
    if (!camera) return;
    float size = currentOrthographicSize * currentOrthographicSizeFactor;
    camera->SetHalfHeight(std::isfinite(size) ? std::max(size, SMALLEST_VIEW) : SMALLEST_VIEW);
}

void GameCamera::SetBlurRefreshRate(float rate) {
    if (!Window::Current()) return;  // nothing is drawn, as in a validator
    Runtime::Current().Service<Painter>().SetBlurRefreshRate(rate);
}

RoutineHandle GameCamera::Initialize(bool animate) {
    character = game ? game->GetEntityWithType<CharacterEntity>() : nullptr;
    if (!character) {
        SetPosition(ClampToBounds({}));
        return {};
    }
    Offset = GetDefaultCameraOffset();
    Vector2 end = character->pos + GetCameraOffset();
    Vector2 start = ClampToBounds(end + Vector2(0, FLY_IN_HEIGHT));
    end = ClampToBounds(end);
    if (animate) return Run(FlyIn(start, end));
    SetPosition(end);
    return {};
}

Routine GameCamera::FlyIn(Vector2 start, Vector2 end) {
    for (float timer = 0; timer < FLY_IN_DURATION; timer += GetClock().deltaTime) {
        SetPosition(Between(start, end, startAnimationCurve.At(timer / FLY_IN_DURATION)));
        co_await NextFrame();
    }
    SetPosition(end);
}

void GameCamera::Restart() {
    StopRoutines();
    StartFollow();
    SetOrthographicSize(DEFAULT_ORTHOGRAPHIC_SIZE);
    Offset = GetDefaultCameraOffset();
    cameraOffset = GetCameraOffset();
    SetBlurRefreshRate(0);
    ClearShakes();
}

void GameCamera::Shutdown() {
    StopRoutines();
    SetPosition({});
    SetOrthographicSize(DEFAULT_ORTHOGRAPHIC_SIZE);
    SetOrthographicSizeFactor(1);
    Target = nullptr;
    Offset = DEFAULT_OFFSET;
    free.Stop();
    free.Forget();
    SetBlurRefreshRate(0);
    ClearShakes();
}

void GameCamera::DoUpdate(float dt) {
    cameraOffset = Between(cameraOffset, GetCameraOffset(), dt * 10);
    Vector2 position = currentPosition;
    if (Target) {
        Vector2 goal = Target->pos + cameraOffset, way = goal - position;
        if (way.LengthSquared() > MAX_DISTANCE * MAX_DISTANCE) {
            position = goal - way * ((MAX_DISTANCE - 0.1f) / way.Length());
        } else {
            position = position + Vector2(way.x * (Smooth.x * 60) * dt, way.y * (Smooth.y * 60) * dt);
        }
    }
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

Vector2 GameCamera::GetDefaultCameraOffset() const {
    return game && game->centerCamera ? Vector2() : DEFAULT_OFFSET;
}

Vector2 GameCamera::GetCameraOffset() const {
    if (!character) return Offset;
    if (character->logicState == CharacterLogicState::REVIVE) return {};
    Vector2 offset = character->gravityTransform.Direction(Offset);
    return {offset.x * float(character->direction), offset.y};
}

Vector2 GameCamera::ClampToBounds(Vector2 position) const {
    if (!game) return position;
    const Bounds& bounds = game->cameraBounds;
    float height = currentOrthographicSize * currentOrthographicSizeFactor;
    float width = height * (camera ? camera->Aspect() : 1);
    return {Into(position.x, bounds.min.x + width, bounds.max.x - width),
            Into(position.y, bounds.min.y + height, bounds.max.y - height)};
}

void GameCamera::SetCharacter(CharacterEntity* value) { character = value; }

void GameCamera::StartFollow() {
    if (character) Target = character.Get();
}

void GameCamera::SnapToTarget() {
    if (!Target) return;
    Vector2 position = Target->pos + GetCameraOffset();
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

RoutineHandle GameCamera::EndAnimation() { return Run(ZoomOut()); }

Routine GameCamera::ZoomOut() {
    co_await NextFixedStep();
    float start = currentOrthographicSize;
    for (float timer = 0; timer < ZOOM_OUT_DURATION; timer += GetClock().fixedDeltaTime) {
        float share = MathUtils::Clamp(endAnimationCurve.At(timer / ZOOM_OUT_DURATION), 0.0f, 1.0f);
        SetOrthographicSize(start + (END_ORTHOGRAPHIC_SIZE - start) * share);
        co_await NextFixedStep();
    }
    SetOrthographicSize(END_ORTHOGRAPHIC_SIZE);
}

RoutineHandle GameCamera::PanToPosition(Vector2 position, float duration) {
    return Run(Pan(position, duration));
}

Routine GameCamera::Pan(Vector2 position, float duration) {
    co_await NextFixedStep();
    Vector2 start = currentPosition;
    for (float timer = 0; timer < duration; timer += GetClock().fixedDeltaTime) {
        Vector2 now = Between(start, position, timer / duration);
        SetPosition(Clamp ? ClampToBounds(now) : now);
        co_await NextFixedStep();
    }
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

void GameCamera::Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration) {
    ShakeHandle shake = StartShake({.strength = strength,
                                    .roughness = roughness,
                                    .fadeIn = fadeIn,
                                    .fadeOut = fadeOut,
                                    .positionInfluence = {1, 1},
                                    .sustained = true});
    shakes.push_back(shake);
    Run(StopShakeAfter(shake, duration, fadeOut));
}

Routine GameCamera::StopShakeAfter(ShakeHandle shake, float duration, float fadeOut) {
    co_await Seconds(duration);
    shake.Stop(fadeOut);
    std::erase(shakes, shake);
}

void GameCamera::ClearShakes() {
    for (ShakeHandle& shake : shakes) shake.Stop();
    shakes.clear();
}

void SnapFollowCamera::LateUpdate() {
    if (!followed) return;
    Vector3 place = followed->GetObject().Position();
    auto snap = [](float value, float size) { return size * std::trunc(value / size); };
    object->SetPosition(
        Vector3(snap(place.x, snapSize.x), snap(place.y, snapSize.y), snap(place.z, snapSize.z)));
}

}
