// The camera of one game.
//
// It stands on the object of the engine's camera or above it. Positions and sizes are units of the world.
#pragma once

#include "engine/draw/Camera.h"

namespace Brastel {

class GameCamera final : public Component {
public:
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 18;  // half the height of the view

    Camera* GetCamera() const { return object->GetInTree<Camera>(true); }

    Vector2 Position() const { return currentPosition; }
    void SetPosition(Vector2 value);
    float OrthographicSize() const { return currentOrthographicSize; }
    void SetOrthographicSize(float value);

private:
    Vector2 currentPosition;
    float currentOrthographicSize = DEFAULT_ORTHOGRAPHIC_SIZE;
};
DESCRIBE(GameCamera)

}
