// Lets spectators and testers move and zoom the view of a game camera with one or two fingers.
#pragma once

#include "engine/base/Vector.h"
#include "engine/controls/PointerEvent.h"

namespace Brastel {

class GameCamera;

enum class FreeCameraMode { NONE, PAN, ZOOM };

class FreeCamera {
public:
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 25, MIN_ORTHOGRAPHIC_SIZE = 3,
                           MAX_ORTHOGRAPHIC_SIZE = 300;

    explicit FreeCamera(GameCamera& owner) : owner(owner) {}

    FreeCameraMode Mode() const { return mode; }
    bool IsOn() const { return mode != FreeCameraMode::NONE; }
    // From the view as it is, or from where this was left.
    void Start(bool resetToCurrentView);
    void Stop();
    void Forget() { isInitialized = false; }
    // How near and how far it goes: the least and the most of half its height, in units.
    void SetReach(float smallest, float largest) {
        smallestSize = smallest;
        largestSize = largest;
    }

    void OnPointerDown(const PointerEvent& event);
    void OnPointerUp(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnScroll(const PointerEvent& event);

    bool IsValidPointer(const PointerEvent& event) const;  // one that moves this view
    Vector2 GetWorldPos(Vector2 screenPosition) const;

private:
    struct Finger {
        bool isDown = false;
        int id = 0;
        Vector2 start, now;  // pixels of the screen
    };

    void ApplyZoom(Vector2 screenPosition, float size);  // the world under the place stays there
    void ShowView();

    GameCamera& owner;
    FreeCameraMode mode = FreeCameraMode::NONE;
    bool isInitialized = false;
    Vector2 position;
    float orthographicSize = DEFAULT_ORTHOGRAPHIC_SIZE;
    float smallestSize = MIN_ORTHOGRAPHIC_SIZE, largestSize = MAX_ORTHOGRAPHIC_SIZE;

    // The gesture
    Finger primary, secondary;
    float startDistance = 1;
    Vector2 startPosition;
    float startOrthographicSize = DEFAULT_ORTHOGRAPHIC_SIZE;
};

}
