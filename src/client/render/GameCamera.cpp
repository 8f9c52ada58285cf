/*
 * Moves the view of a game with routines: the fly-in advances by drawn frames, pans and the zoom
 * at the end by fixed steps. ShowView writes position and size to the object and the camera,
 * except while the free camera is on, which writes its own there. Shakes run beside this and are
 * kept in a list until they have faded, so that a restart or shutdown can end them early.
 */
#include "src/client/render/GameCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/opengl/Window.h"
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

}

float GameCamera::Aspect() const { return camera ? camera->Aspect() : 1; }

void GameCamera::ShowView() {
    if (free.IsOn()) return;
    object->SetPosition(Vector3(Position(), 0));
    if (!camera) return;
    float size = OrthographicSize() * OrthographicSizeFactor();
    // The check for finite numbers is needed as std::max would hand a NaN through.
    camera->SetHalfHeight(std::isfinite(size) ? std::max(size, SMALLEST_VIEW) : SMALLEST_VIEW);
}

void GameCamera::SetBlurRefreshRate(float rate) {
    if (!Window::Current()) return;  // nothing is drawn, as in a validator
    Runtime::Current().Service<Painter>().SetBlurRefreshRate(rate);
}

// Gives an empty handle when there is nothing to wait for: without a character, or when not
// animated.
RoutineHandle GameCamera::Initialize(bool animate) {
    character = game ? game->GetEntityWithType<CharacterEntity>() : nullptr;
    if (!character) {
        SetPosition(ClampToBounds({}));
        return {};
    }
    Offset = GetDefaultCameraOffset();
    Vector2 end = character->pos + GetCameraOffset();
    // Start and end are clamped each on its own. Near the upper bound the flight gets shorter, but
    // it never leaves the bounds.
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
    // The loop ends before the share reaches 1, so the exact end is set here.
    SetPosition(end);
}

void GameCamera::Restart() {
    StopRoutines();
    GameView::Restart();
    SetBlurRefreshRate(0);
    // Stopping the routines also ends those that wait to stop a shake. Sustained shakes would go
    // on without this.
    ClearShakes();
}

void GameCamera::Shutdown() {
    StopRoutines();
    SetPosition({});
    SetOrthographicSize(DEFAULT_ORTHOGRAPHIC_SIZE);
    SetOrthographicSizeFactor(1);
    Target = nullptr;
    Offset = DEFAULT_OFFSET;
    // Comes after the resets above, as it shows the owner's view again and that should be the new
    // one.
    free.Stop();
    free.Forget();
    SetBlurRefreshRate(0);
    ClearShakes();
}

RoutineHandle GameCamera::EndAnimation() { return Run(ZoomOut()); }

Routine GameCamera::ZoomOut() {
    co_await NextFixedStep();
    float start = OrthographicSize();
    for (float timer = 0; timer < ZOOM_OUT_DURATION; timer += GetClock().fixedDeltaTime) {
        float share = MathUtils::Clamp(endAnimationCurve.At(timer / ZOOM_OUT_DURATION), 0.0f, 1.0f);
        // Halfway from 25 to 19 this gives 22. The start is read after the first wait, so it is
        // the size of that step.
        SetOrthographicSize(start + (END_ORTHOGRAPHIC_SIZE - start) * share);
        co_await NextFixedStep();
    }
    SetOrthographicSize(END_ORTHOGRAPHIC_SIZE);
}

RoutineHandle GameCamera::PanToPosition(Vector2 position, float duration) {
    // The old handle goes in as a copy, because the member already names the new routine when that
    // one stops its forerunner.
    return pan = Run(Pan(position, duration, pan));
}

Routine GameCamera::Pan(Vector2 position, float duration, RoutineHandle before) {
    co_await NextFixedStep();
    before.Stop();  // not earlier: it may have arrived in this very step
    Vector2 start = Position();
    // With a duration of 0 or less the loop is skipped, which also avoids the division, and the
    // view jumps to its goal.
    for (float timer = 0; timer < duration; timer += GetClock().fixedDeltaTime) {
        Vector2 now = Between(start, position, timer / duration);
        SetPosition(Clamp ? ClampToBounds(now) : now);
        co_await NextFixedStep();
    }
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

void GameCamera::Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration) {
    // One product tests both: an infinity or NaN in either factor makes it infinite or NaN, even
    // when the other is 0.
    if (!std::isfinite(strength * roughness)) return;  // scripts can calculate that
    ShakeHandle shake = StartShake(
        {.strength = strength,
         .roughness = roughness,
         .fadeIn = fadeIn,
         .fadeOut = fadeOut,
         .positionInfluence = {1, 1},
         .sustained = true});
    shakes.push_back(shake);
    Run(StopShakeAfter(shake, duration, fadeOut));
}

Routine GameCamera::StopShakeAfter(ShakeHandle shake, float duration, float fadeOut) {
    // With a duration of 2 and a fade of 0.5 the handle stays in the list for 2.5 seconds.
    co_await Seconds(duration);
    shake.Stop(fadeOut);
    co_await Seconds(fadeOut);  // until then the level's end cuts it short
    std::erase(shakes, shake);
}

void GameCamera::ClearShakes() {
    for (ShakeHandle& shake : shakes) shake.Stop();
    shakes.clear();
}

void SnapFollowCamera::LateUpdate() {
    if (!followed) return;
    Vector3 place = followed->GetObject().Position();
    // Rounds towards zero: with steps of 2, 5.3 becomes 4 and -5.3 becomes -4.
    auto snap = [](float value, float size) { return size * std::trunc(value / size); };
    object->SetPosition(
        Vector3(snap(place.x, snapSize.x), snap(place.y, snapSize.y), snap(place.z, snapSize.z)));
}

}
