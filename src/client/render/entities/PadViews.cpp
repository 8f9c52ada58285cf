/*
 * Pads, fans and portals take their colours and sizes from their entities and answer an activation
 * with animation, particles, shake or sound. Initialize adopts what the entity has, ShowEditorInfo
 * adopts it again after edits and holds the motion still, and HideEditorInfo sets fans and portals
 * going again. Double jumpers and switchers can also be set off from Render, which watches
 * extendedDuration. The bumper predicts the flight it gives, and the hook anchor draws its range.
 */
#include "src/client/render/entities/PadViews.h"

#include <algorithm>
#include <cmath>

#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(BoosterEntityView)
REGISTER_COMPONENT(BumperEntityView)
REGISTER_COMPONENT(DasherEntityView)
REGISTER_COMPONENT(DoubleJumperEntityView)
REGISTER_COMPONENT(SwitcherEntityView)
REGISTER_COMPONENT(FanEntityView)
REGISTER_COMPONENT(GravityPortalEntityView)
REGISTER_COMPONENT(GrabberEntityView)
REGISTER_COMPONENT(HookAnchorEntityView)
REGISTER_COMPONENT(RevivePadEntityView)

namespace {

// Follows a pad that older recordings show as used for a while: it answers once, and then rests.
template <class View>
void ShowExtension(View& view, AnimController& animations, float extendedDuration, bool& extended) {
    bool isExtended = extendedDuration > 0;
    // Acts on a change alone: durations of 0, 0.3, 0.2, 0 activate it once at 0.3 and bring it to
    // rest at the last 0.
    if (isExtended == extended) return;
    extended = isExtended;
    if (extended) {
        // Nobody is known to have set it off, so it sounds as if the player had.
        view.Activate(false, false);
    } else {
        animations.SetAnimationFinalState("Activate");
    }
}

// Dust all along a zone that begins at its emitter and goes up.
void FillZone(ParticleSystem& dust, float length, float rate) {
    // The rate grows with the length, so the dust is as dense in a long zone as in a short one.
    // The length may be negative, the rate may not.
    dust.rateMultiplier = rate * std::abs(length);
    // The form lies around its middle: for a length of 6 the middle is at 3, and the dust fills 0
    // to 6.
    dust.formPlace.y = length / 2;
    dust.formScale.y = length;
}

}

// --- Booster

void BoosterEntityView::Initialize() {
    EntityView::Initialize();
    UpdateDirection();
}

void BoosterEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    UpdateDirection();
    animatePosition->SetEnabled(false);
}

void BoosterEntityView::UpdateColor() {
    arrowsSpriteRenderer->SetColor(entity->arrowsColor);
    backgroundSpriteRenderer->SetColor(entity->backgroundColor);
}

// --- Bumper

void BumperEntityView::UpdateColor() {
    SetColors(padSpriteRenderers, entity->padColor);
    Halo::SetColors(*object, entity->padColor);
    SetColors(footSpriteRenderers, entity->footColor);
    SetColors(tertiaryColorSpriteRenderers, entity->tertiaryColor);
}

// Draws the path of a character that the bumper throws, by running the flight step by step from
// half a unit above it. MOST_POINTS ends the loop where the path never turns back.
void BumperEntityView::ShowEditorInfo() {
    static constexpr size_t MOST_POINTS = 64;
    EntityView::ShowEditorInfo();

    Vector2 up = entity->object->Up();
    Vector2 pos = entity->object->Position().XY() + object->Up() * 0.5f;
    Vector2 velocity = up * entity->impulse;
    bool isStraightUp = std::abs(up.x) < 0.001f && up.y > 0;
    std::vector<Vector2> points;
    while (points.size() < MOST_POINTS) {
        // Keeps the place before the step, so the line begins at the starting point itself.
        Vector2 from = pos;
        SimulateCharacterStep(pos, velocity, GetClock().fixedDeltaTime, entity->game->levelData->gravity);
        // Tested after the step and before the point is added, so a straight throw ends near its
        // top.
        if (isStraightUp && velocity.y < 0) break;  // it comes down where it went up
        points.push_back(from);
    }
    impulseLineRenderer->object->SetActive(true);
    impulseLineRenderer->SetPoints(points);
    impulseLineRenderer->Simplify(0.01f);
}

// One step of free flight without input or collisions. It has to follow the flight of
// CharacterEntity, whose constants it uses, or the drawn path would differ from the real one.
void BumperEntityView::SimulateCharacterStep(Vector2& pos, Vector2& velocity, float dt, Vector2 gravity) {
    constexpr float FASTEST = CharacterEntity::MAX_AIR_SPEED;
    if (std::abs(velocity.x) > FASTEST) {
        velocity.x *= CharacterEntity::AIR_FRICTION;
        // Friction slows down to the limit and not below it; copysign keeps the direction.
        if (std::abs(velocity.x) < FASTEST) velocity.x = std::copysign(FASTEST, velocity.x);
    }
    // The velocity changes before the place does, and the order matters: at speed 10 with gravity
    // -50 and a step of 0.02, the speed becomes 9 and the move 0.18 instead of 0.2.
    velocity = velocity + gravity * dt;
    pos = pos + velocity * dt;
}

void BumperEntityView::Activate(bool ghost, bool noSound) {
    animController->PlayAnimation("Activate");
    // A ghost must not shake the player's camera.
    if (!ghost) StartShake(activateShakePreset);
    PlayActivation(activateAudioPreset, ghost, noSound);
}

// --- Double jumper

void DoubleJumperEntityView::Render() {
    ShowExtension(*this, *animController, entity->extendedDuration, extended);
}

// --- Switcher

void SwitcherEntityView::Initialize() {
    EntityView::Initialize();
    UpdateDirection();
}

void SwitcherEntityView::Render() {
    ShowExtension(*this, *animController, entity->extendedDuration, extended);
}

void SwitcherEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    UpdateDirection();
    animatePosition->SetEnabled(false);
}

void SwitcherEntityView::UpdateColor() {
    spriteRenderer->SetColor(entity->color);
    Halo::SetColors(*object, entity->color);
    SetStartColor(*activateParticleSystem, entity->color);
}

void SwitcherEntityView::Activate(bool ghost, bool noSound) {
    animController->PlayAnimation("Activate");
    activateParticleSystem->Play();
    PlayActivation(activateAudioPreset, ghost, noSound);
}

// --- Fan

void FanEntityView::Initialize() {
    EntityView::Initialize();
    UpdateParticles();
}

void FanEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    // Brings the entity's size up to date first, because UpdateParticles reads it.
    entity->UpdateSize();
    UpdateParticles();
    animateSpriteAlpha->SetEnabled(false);
    // Comes after UpdateParticles and stops new dust alone; HideEditorInfo starts it again.
    dustParticleSystem->StopEmitting();
    areaSpriteRenderer->object->SetActive(true);
}

void FanEntityView::HideEditorInfo() {
    animateSpriteAlpha->SetEnabled(true);
    dustParticleSystem->Play();
    areaSpriteRenderer->object->SetActive(false);
}

void FanEntityView::UpdateColor() {
    lightSpriteRenderer->SetColor(entity->lightColor);
    // Has to follow SetColor, which also overwrites the alpha that this animation moves.
    animateSpriteAlpha->MoveFromHere();
    footSpriteRenderer->SetColor(entity->footColor);
    tertiaryColorSpriteRenderer->SetColor(entity->tertiaryColor);
    SetStartColor(*dustParticleSystem, entity->lightColor);
    arrows->SetColor(entity->lightColor);
}

void FanEntityView::UpdateParticles() {
    FillZone(*dustParticleSystem, entity->size, DEFAULT_PARTICLE_RATE);
    // Arrows and dust get the same size, so both end where the zone does.
    arrows->SetLength(entity->size);
}

// --- Gravity portal

void GravityPortalEntityView::Initialize() {
    EntityView::Initialize();
    UpdateParticles();
}

void GravityPortalEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    entity->UpdateSize();
    UpdateParticles();
    SetAllEnabled(animateSpriteAlphas, false);
    for (const auto& dust : dustParticleSystems) dust->StopEmitting();
    areaSpriteRenderer->object->SetActive(true);
}

void GravityPortalEntityView::HideEditorInfo() {
    SetAllEnabled(animateSpriteAlphas, true);
    for (const auto& dust : dustParticleSystems) dust->Play();
    areaSpriteRenderer->object->SetActive(false);
}

void GravityPortalEntityView::UpdateColor() {
    SetColors(lightSpriteRenderers, entity->lightColor);
    // After the lights have their colour, for the same reason as in the fan.
    for (const auto& flicker : animateSpriteAlphas) flicker->MoveFromHere();
    SetColors(footSpriteRenderers, entity->footColor);
    SetColors(tertiaryColorSpriteRenderers, entity->tertiaryColor);
    for (const auto& dust : dustParticleSystems) SetStartColor(*dust, entity->lightColor);
    for (const auto& sparks : activateParticleSystems) SetStartColor(*sparks, entity->lightColor);
}

void GravityPortalEntityView::UpdateParticles() {
    // Each emitter fills the whole zone at the full rate, so more emitters make denser dust.
    for (const auto& dust : dustParticleSystems) FillZone(*dust, entity->size, DEFAULT_PARTICLE_RATE);
}

void GravityPortalEntityView::Activate(bool ghost, bool noSound) {
    for (const auto& sparks : activateParticleSystems) sparks->Play();
    if (!ghost) StartShake(activateShakePreset);
    PlayActivation(activateAudioPreset, ghost, noSound);
}

// --- Hook anchor

void HookAnchorEntityView::Initialize() {
    EntityView::Initialize();
    UpdateRange();
}

void HookAnchorEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    UpdateRange();
}

void HookAnchorEntityView::UpdateColor() {
    centerSpriteRenderer->SetColor(entity->centerColor);
    Halo::SetColors(*object, entity->centerColor);
    center2SpriteRenderer->SetColor(entity->center2Color);
    // The same colour at both ends leaves the circle without a gradient.
    rangeLineRenderer->SetColors(entity->rangeColor, entity->rangeColor);
}

void HookAnchorEntityView::UpdateRange() {
    constexpr float FULL_TURN = 6.2831855f;
    float wanted = entity->radius * float(BASE_RESOLUTION);
    // Larger circles get more points, up to MOST_POINTS. A radius of 0 or less gives an empty
    // line, and the test also keeps a negative number from being turned into a size.
    std::vector<Vector2> points(wanted > 0 ? size_t(std::min(wanted, MOST_POINTS)) : 0);
    for (size_t n = 0; n < points.size(); ++n) {
        // The last point stays one step short of the full turn: 4 points lie at 0, 90, 180 and 270
        // degrees, so none is there twice.
        float angle = FULL_TURN * float(n) / float(points.size());
        // Drawn 0.1 units inside the radius.
        points[n] = Vector2(std::cos(angle), std::sin(angle)) * (entity->radius - 0.1f);
    }
    rangeLineRenderer->SetPoints(points);
}

}
