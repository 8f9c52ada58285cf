// What lies far away moves slower: layers that follow the camera by a share of its way.
#pragma once

#include "engine/renderers/Camera.h"

namespace Brastel {

// For a layer of an object level, which is drawn at the camera's place times the factor: 1 keeps it still on
// the screen. Only drawing shifts. The objects of the layer are simulated where they stand, as frames are no
// part of a run.
class GameParallax final : public Component {
public:
    void Initialize(Ref<Camera> followed, Vector2 factor, bool fixedSize);
    void OnDisable() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(GameParallax)
    Ref<Camera> cameraRef;
    Vector2 parallaxFactor;
    bool fixedSize = false;  // on the screen, whatever the zoom
};
DESCRIBE(GameParallax)

// For a background in a scene, which stands where its template puts it when the camera is at the origin.
class Parallax final : public Component {
public:
    void Initialize();  // takes its start from where things are now; else its first enabling does
    void ApplyDelta(Vector2 delta);
    void OnEnable() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(Parallax)
    void ApplyZoom(float newZoom);

    Vector2 parallaxFactor;
    bool ignoreOrthographicSize = false;  // keeps its size and height on the screen, whatever the zoom
    Ref<Camera> cameraRef;

    bool initialized = false;
    float startOrthographicSize = 18;
    float zoom = 1;  // in which it stands
    Vector2 lastCameraPos;
    Vector3 startPos, startScale;
};
DESCRIBE(Parallax, parallaxFactor, ignoreOrthographicSize, cameraRef)

}
