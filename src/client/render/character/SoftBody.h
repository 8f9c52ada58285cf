// Makes the body of a character feel soft and alive: it stretches as it flies, squashes as it lands, looks
// where it goes and blinks. It reads the character that wears it; worn by none, as in menus, it idles.
#pragma once

#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

class CharacterEntity;

// A value on a spring: it overshoots and comes to rest, the same at any frame rate.
struct Spring {
    float value = 0, speed = 0;
    void Step(
        float target, float frequency, float damping,
        float seconds);  // damping: 0 never rests, below 1
};

class SoftBody final : public Component {
public:
    void ResetState();

    void OnStart() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(SoftBody)
    void Watch(const CharacterEntity& character, float seconds);
    void Land(float speed);
    void Squash(float seconds);
    void Look(float seconds);
    void Blink(float seconds);

    Ref<Object> softPart;  // stands on its feet while it is squashed
    Ref<SpriteRenderer> eyes;
    Ref<ParticleSystem> landParticles;
    float gaze = 0.045f;  // how far the eyes move, in units

    Ref<CharacterEntity> character;
    bool wasOnGround = true;
    int32_t seenJumps = 0;
    Vector2 velocity;  // along where it faces, and against gravity
    Vector2 interest;  // where it looks, 0..1 each way
    Spring stretch;    // 0: as it is drawn
    Vector2 look;
    float glanceTime = 0, blinkTime = 0;  // seconds to the next one
    float idleTime = 0;
};
DESCRIBE(SoftBody, softPart, eyes, landParticles, gaze)

}
