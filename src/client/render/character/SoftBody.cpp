/*
 * Each frame the body is scaled and shifted and its eyes are moved, following the character found
 * among its parents. LateUpdate calls Watch first, which turns the character's state into
 * velocity, interest and kicks on the stretch spring. Squash, Look and Blink then use these, so
 * what they show belongs to the same frame. Without a character, the breath, random glances and
 * blinks remain.
 */
#include "src/client/render/character/SoftBody.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(SoftBody)

namespace {

constexpr float FEET = 0.45f;  // below the middle, in units
constexpr float FREQUENCY = 4.2f, DAMPING = 0.32f;
constexpr float FLIGHT_STRETCH = 0.2f;  // at full speed up or down
constexpr float RUSH_SQUASH = 0.16f;    // at full speed sideways
constexpr float FULL_SPEED = 25;
constexpr float JUMP_STRETCH = 0.2f;                 // at once, as it leaves the ground
constexpr float LAND_SQUASH = 0.22f, LAND_PUSH = 5;  // at once, and going on from there; at full speed
constexpr float SOFT_LANDING = 4;                    // slower ones leave no mark
constexpr float MOST = 0.42f;
constexpr float BLINK_DURATION = 0.14f;

// Negative values give 0, so callers can pass a signed speed and have the wrong direction count as
// none.
float Share(float value, float full) { return std::clamp(value / full, 0.0f, 1.0f); }

}

// Solves the damped swing exactly instead of adding up small steps, so a long frame can't make it
// blow up. The frequency must be above 0 and the damping below 1, or the division by swing fails.
// With 0 seconds, value and speed come out unchanged.
void Spring::Step(float target, float frequency, float damping, float seconds) {
    float natural = 6.2831855f * frequency, decay = damping * natural;
    float swing = natural * std::sqrt(1 - damping * damping);
    float a = value - target, b = (speed + decay * a) / swing;
    float left = std::exp(-decay * seconds), c = std::cos(swing * seconds), s = std::sin(swing * seconds);
    value = target + left * (a * c + b * s);
    speed = left * ((swing * b - decay * a) * c - (decay * b + swing * a) * s);
}

void SoftBody::ResetState() {
    stretch = {};
    velocity = interest = look = {};
    wasOnGround = true;
    // Takes over the count, so that jumps from before the reset don't stretch the body.
    if (character) seenJumps = character->jumpCounter.Value;
    if (landParticles) landParticles->StopAndClear();
}

void SoftBody::OnStart() {
    character = object->GetInParents<CharacterEntity>();
    blinkTime = Random::Float(0.5f, 4);
    ResetState();
}

void SoftBody::LateUpdate() {
    float seconds = GetClock().deltaTime;
    if (character) Watch(*character, seconds);
    Squash(seconds);
    Look(seconds);
    Blink(seconds);
}

void SoftBody::Watch(const CharacterEntity& seen, float seconds) {
    // The velocity of the last frame is kept for Land, as the ground may already have stopped the
    // fall in this one.
    Vector2 before = velocity, aligned = seen.gravityTransform.Direction(seen.velocity);
    velocity = {aligned.x * float(seen.direction), aligned.y};
    if (seen.onGround && !wasOnGround) Land(-before.y);
    wasOnGround = seen.onGround;
    if (seenJumps != seen.jumpCounter.Value) {
        seenJumps = seen.jumpCounter.Value;
        // Several jumps between two frames give one stretch, and a body already stretched further
        // keeps its stretch.
        stretch.value = std::max(stretch.value, JUMP_STRETCH);
    }

    if (seen.hooked || seen.usingSlingshot) {
        Vector2 anchor = seen.hooked ? seen.hookAnchor : seen.slingshotAnchor;
        Vector2 way = seen.gravityTransform.Direction(anchor - seen.pos);
        // Has length 1, except within 0.1 units of the anchor, where the bound prevents a division
        // by zero.
        interest = Vector2(way.x * float(seen.direction), way.y) * (1 / std::max(way.Length(), 0.1f));
    } else if (velocity.Length() > 1.5f) {
        // Grows with the speed up to 12: at 6 the length is 0.5, from 12 on it is 1.
        interest = velocity * (1 / std::max(velocity.Length(), 12.0f));
    } else if ((glanceTime -= seconds) <= 0) {  // waits, and looks around
        glanceTime = Random::Float(0.7f, 2.5f);
        interest = {Random::Float(-0.9f, 0.6f), Random::Float(-0.3f, 0.5f)};
    }
}

void SoftBody::Land(float speed) {
    if (speed < SOFT_LANDING) return;
    float force = Share(speed, FULL_SPEED);
    // A landing at 12.5 has force 0.5: the stretch jumps to -0.11 and goes on at -2.5 a second.
    stretch = {-LAND_SQUASH * force, -LAND_PUSH * force};
    if (!landParticles) return;
    landParticles->object->SetAngle(character->gravityAngle);  // the body is still tilted
    landParticles->Play();
}

void SoftBody::Squash(float seconds) {
    float target = wasOnGround ? 0 : FLIGHT_STRETCH * Share(std::abs(velocity.y), FULL_SPEED);
    // Sideways speed counts from 12 on: at 24.5 the share is 0.5, which takes 0.08 off the target.
    target -= RUSH_SQUASH * Share(std::abs(velocity.x) - 12, FULL_SPEED);
    stretch.Step(target, FREQUENCY, DAMPING, seconds);

    idleTime += seconds;
    float breath = wasOnGround ? 0.014f * std::sin(idleTime * 2.8f) : 0;
    float tall = std::clamp(stretch.value, -MOST, MOST) + breath;
    softPart->SetLocalScale(Vector2(1 - 0.7f * tall, 1 + tall));
    // Scaling moves the feet, and this puts them back: with tall at 0.2 they go from -0.45 to
    // -0.54, and the shift is 0.09.
    softPart->SetLocalPosition(Vector2(0, FEET * tall));
}

void SoftBody::Look(float seconds) {
    // With a character Watch counts glanceTime down, so the first test keeps it from running twice
    // as fast.
    if (!character && (glanceTime -= seconds) <= 0) {
        glanceTime = Random::Float(0.7f, 2.5f);
        interest = {Random::Float(-0.9f, 0.6f), Random::Float(-0.3f, 0.5f)};
    }
    // Closes the same share of the gap per second at any frame rate, about 28% in a sixtieth of a
    // second.
    look += (interest - look) * (1 - std::exp(-20 * seconds));
}

// Around the middle of the eyes, wherever a skin has them.
void SoftBody::Blink(float seconds) {
    if (!eyes) return;
    blinkTime -= seconds;
    // Below zero a blink is under way. One wait in five is just 0.1 seconds, which makes a double
    // blink.
    if (blinkTime < -BLINK_DURATION) blinkTime = Random::Float(0, 1) < 0.2f ? 0.1f : Random::Float(1.5f, 5);
    // Goes from 0 to 1 and back: at -0.07 seconds the eyes are closed furthest, at -0.14 they are
    // open again.
    float closed = blinkTime < 0 ? 1 - std::abs(blinkTime * 2 / BLINK_DURATION + 1) : 0;
    float open = (1 - 0.92f * closed) * (1 + 0.15f * Share(-velocity.y, FULL_SPEED));  // wide when it falls
    float middle = (eyes->LocalBounds().min.y + eyes->LocalBounds().max.y) / 2;
    eyes->object->SetLocalScale(Vector2(1, open));
    eyes->object->SetLocalPosition(look * gaze + Vector2(0, middle * (1 - open)));
}

}
