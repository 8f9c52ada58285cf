// The camera of one game. It follows a character with a look ahead, stays inside the level, and flies, pans,
// zooms and shakes when the run or a script asks for it.
//
// The host calls DoUpdate after every step of the game. Spectators may look around on their own meanwhile:
// the free camera then shows its view, and this one goes on unseen.
#pragma once

#include "engine/data/Curve.h"
#include "engine/draw/Camera.h"
#include "engine/draw/CameraShake.h"
#include "src/client/render/FreeCamera.h"

namespace Brastel {

class CharacterEntity;
class Entity;
class Game;

class GameCamera final : public Component {
public:
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 18;  // half the height of the view, in units
    static constexpr float END_ORTHOGRAPHIC_SIZE = 19;
    static constexpr Vector2 DEFAULT_SMOOTH{0.1f, 0.1f};
    static constexpr Vector2 DEFAULT_OFFSET{3, 0};
    static constexpr float MAX_DISTANCE = 20;  // to what it follows

    Vector2 Position() const { return currentPosition; }
    void SetPosition(Vector2 value);
    float OrthographicSize() const { return currentOrthographicSize; }
    void SetOrthographicSize(float value);
    float OrthographicSizeFactor() const { return currentOrthographicSizeFactor; }
    void SetOrthographicSizeFactor(float value);

    // Places the camera at the start of a level, animated or at once.
    RoutineHandle Initialize(bool animate);
    void Restart();
    void Shutdown();
    void ResetOnReplaySeek() { StopRoutines(); }
    void DoUpdate(float dt);

    Vector2 GetDefaultCameraOffset() const;
    Vector2 GetCameraOffset() const;  // as the character's facing and gravity turn it
    Vector2 ClampToBounds(Vector2 position) const;

    void SetCharacter(CharacterEntity* value);
    void StartFollow();
    void StopFollow() { Target = nullptr; }
    void SnapToTarget();
    RoutineHandle EndAnimation();
    RoutineHandle PanToPosition(Vector2 position, float duration);
    void Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration);
    void ClearShakes();
    // How often a second panels over the game see it anew behind them; 0: their picture stays.
    void SetBlurRefreshRate(float rate);

    Ref<Brastel::Camera> camera;
    Ref<Game> game;
    Ref<Entity> Target;
    Vector2 Smooth = DEFAULT_SMOOTH;  // share of the way that it covers in 1/60 s
    Vector2 Offset = DEFAULT_OFFSET;  // ahead of the character
    bool Clamp = true;                // stays inside the level
    Curve startAnimationCurve, endAnimationCurve;
    FreeCamera free{*this};

private:
    friend class FreeCamera;

    void ShowView();
    Routine FlyIn(Vector2 start, Vector2 end);
    Routine ZoomOut();
    Routine Pan(Vector2 position, float duration);
    Routine StopShakeAfter(ShakeHandle shake, float duration, float fadeOut);

    Vector2 currentPosition;
    float currentOrthographicSize = DEFAULT_ORTHOGRAPHIC_SIZE, currentOrthographicSizeFactor = 1;
    Vector2 cameraOffset;  // on its way to GetCameraOffset()
    Ref<CharacterEntity> character;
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
