// Where one looks at a level from: it follows a character with a look ahead, stays inside the level, and goes
// where scripts send it.
//
// Scripts may also ask where it is, so a run must find it at the same place on every device: each game steps
// one of its own, which is always as wide as 16:9. The camera of the screen is another one with the screen's
// own shape, and scripts move both.
#pragma once

#include "engine/base/Vector.h"
#include "engine/object/Ref.h"

namespace Brastel {

class CharacterEntity;
class Entity;
class Game;

class GameView {
public:
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 18;  // half the height of the view, in units
    static constexpr Vector2 DEFAULT_SMOOTH{0.1f, 0.1f};
    static constexpr Vector2 DEFAULT_OFFSET{3, 0};
    static constexpr float MAX_DISTANCE = 20;  // to what it follows

    virtual ~GameView() = default;

    Vector2 Position() const { return currentPosition; }
    void SetPosition(Vector2 value);
    float OrthographicSize() const { return currentOrthographicSize; }
    void SetOrthographicSize(float value);
    float OrthographicSizeFactor() const { return currentOrthographicSizeFactor; }
    void SetOrthographicSizeFactor(float value);

    void Restart();           // follows the character as at the start of a run
    void DoUpdate(float dt);  // one step of following

    Vector2 GetDefaultCameraOffset() const;
    Vector2 GetCameraOffset() const;  // as the character's facing and gravity turn it
    Vector2 ClampToBounds(Vector2 position) const;

    void SetCharacter(CharacterEntity* value);
    void StartFollow();
    void StopFollow() { Target = nullptr; }
    void SnapToTarget();

    Ref<Game> game;
    Ref<Entity> Target;
    Vector2 Smooth = DEFAULT_SMOOTH;  // share of the way that it covers in 1/60 s
    Vector2 Offset = DEFAULT_OFFSET;  // ahead of the character
    bool Clamp = true;                // stays inside the level

protected:
    virtual float Aspect() const { return 16 / 9.0f; }  // width by height
    virtual void ShowView() {}                          // after every change of place and size

    Ref<CharacterEntity> character;

private:
    Vector2 currentPosition;
    float currentOrthographicSize = DEFAULT_ORTHOGRAPHIC_SIZE, currentOrthographicSizeFactor = 1;
    Vector2 cameraOffset;  // on its way to GetCameraOffset()
};

}
