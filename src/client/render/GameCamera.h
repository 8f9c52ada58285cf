// The camera of one game: a view with the shape of the screen, which also flies, pans, zooms and shakes when
// the run or a script asks for it.
//
// The host calls DoUpdate after every step of the game. Spectators may look around on their own meanwhile:
// the free camera then shows its view, and this one goes on unseen.
#pragma once

#include "engine/data/Curve.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/CameraShake.h"
#include "src/client/render/FreeCamera.h"
#include "src/shared/game/GameView.h"

namespace Brastel {

class GameCamera final : public Component, public GameView {
public:
    static constexpr float END_ORTHOGRAPHIC_SIZE = 19;

    // Places the camera at the start of a level, animated or at once.
    RoutineHandle Initialize(bool animate);
    void Restart();
    void Shutdown();
    void ResetOnReplaySeek() { StopRoutines(); }

    RoutineHandle EndAnimation();
    RoutineHandle PanToPosition(Vector2 position, float duration);  // instead of a pan before it
    void Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration);
    void ClearShakes();
    // How often a second panels over the game see it anew behind them; 0: their picture stays.
    void SetBlurRefreshRate(float rate);

    Ref<Brastel::Camera> camera;
    Curve startAnimationCurve, endAnimationCurve;
    FreeCamera free{*this};

private:
    friend class FreeCamera;

    float Aspect() const override;
    void ShowView() override;
    Routine FlyIn(Vector2 start, Vector2 end);
    Routine ZoomOut();
    Routine Pan(Vector2 position, float duration, RoutineHandle before);
    Routine StopShakeAfter(ShakeHandle shake, float duration, float fadeOut);

    RoutineHandle pan;
    std::vector<ShakeHandle> shakes;
};
DESCRIBE(GameCamera, camera, game, startAnimationCurve, endAnimationCurve)

// Follows a camera in whole steps of a grid.
class SnapFollowCamera final : public Component {
public:
    void LateUpdate() override;

    Ref<Camera> followed;
    Vector3 snapSize{1, 1, 1};
};
DESCRIBE(SnapFollowCamera, followed, snapSize)

}
