// The step of the character: from the button to a velocity, and from what it touched to where it stands.
#include "src/shared/game/entities/CharacterEntity.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/objects/ObjectKinds.h"
#include "src/shared/game/objects/RavuObjectRef.h"

namespace Brastel {

REGISTER_COMPONENT(CharacterEntity)

namespace {

// The square is compared, so this means shorter than 0.00001.
bool IsZero(Vector2 v) { return v.LengthSquared() < 1e-10f; }

// By itself, or as a part of a group that is.
bool IsDeadly(const Object* solid) {
    while (solid && solid->tag != "Killer") solid = solid->Parent();
    return solid != nullptr;
}

// Runs a timer down to 0.
void RunDown(float& seconds, float dt) { seconds = std::max(seconds - dt, 0.0f); }

}

// Makes the directions and transforms fit a gravity before there is a game to give one.
CharacterEntity::CharacterEntity() { SetGravity(Game::DEFAULT_GRAVITY); }

void CharacterEntity::OnCreate() {
    body = Get<Body>();
    mainCollider = Get<Collider>();
}

void CharacterEntity::Initialize(Game& owner) {
    Entity::Initialize(owner);
    // Kept for ResetState, since play changes direction.
    initialDirection = direction;
    // Emptied first, so a second call doesn't list the anchors twice.
    hookAnchors.clear();
    for (HookAnchorEntity* anchor : owner.GetEntitiesWithType<HookAnchorEntity>()) {
        hookAnchors.push_back(anchor);
    }
}

// --- Snapshots

std::unique_ptr<EntityState> CharacterEntity::MakeState() const {
    return std::make_unique<CharacterEntityState>();
}

void CharacterEntity::ResetState() {
    Entity::ResetState();
    static_cast<CharacterState&>(*this) = {};
    direction = initialDirection;
    lapTimes.clear();
    alignedVelocity = {};
    lastGroundSet = isPutOnLine = false;
    prevInFloatingZone = false;
    prevBoosterDirection = {};
    caves = nullptr;
    // Goes through SetGravity, so that the directions, angle and transforms derived from gravity
    // fit the level's too.
    SetGravity(game->levelData->gravity);
}

void CharacterEntity::SaveState(EntityState& state) const {
    Entity::SaveState(state);
    // Copies just the CharacterState part of the entity. The cast is unchecked: the state must be
    // one that MakeState has made.
    static_cast<CharacterState&>(static_cast<CharacterEntityState&>(state)) = *this;
}

void CharacterEntity::LoadState(const EntityState& state) {
    Entity::LoadState(state);
    static_cast<CharacterState&>(*this) = static_cast<const CharacterEntityState&>(state);
}

void CharacterEntity::Interpolate(const EntityState& state, float t) {
    Entity::Interpolate(state, t);
    const auto& target = static_cast<const CharacterEntityState&>(state);
    // The functions below don't limit t themselves, so a t beyond 1 would shoot past the target.
    t = MathUtils::Clamp(t, 0.0f, 1.0f);
    logicStateDuration = MathUtils::LerpAngleUnclamped(logicStateDuration, target.logicStateDuration, t);
    spriteRotation = MathUtils::LerpAngleUnclamped(spriteRotation, target.spriteRotation, t);
}

void CharacterEntity::SynchronizeTransform() {
    Entity::SynchronizeTransform();
    if (!partialSimulation && body) body->SetVelocity(velocity);
}

void CharacterEntity::SynchronizeEntity() {
    // Takes place and velocity from the body, except where game code has set its own since the
    // last time. The flags protect for one call and are then dropped.
    if (!overwriteTransform) Entity::SynchronizeEntity();
    if (!overwriteVelocity && body) velocity = body->Velocity();
    overwriteTransform = overwriteVelocity = false;
}

// --- The frame of gravity

void CharacterEntity::SetGravity(Vector2 value) {
    gravity = value;
    gravityDir = Normalized(value);
    // The character's right: gravity (0, -1) gives (1, 0), and gravity (0, 1) gives (-1, 0).
    gravityNormal = {-gravityDir.y, gravityDir.x};
    gravityAngle = SignedAngle({0, -1}, value);
    gravityTransform = inverseGravityTransform = {};
    if (gravityDir == Vector2() || (value.x == 0 && value.y < 0)) return;  // the world's own frame
    Vector2 right = gravityNormal, up = -gravityDir;
    // Right and up are perpendicular and of length 1, so the inverse is the same matrix with rows
    // and columns swapped. For gravity along (1, 0), right is (0, 1) and up is (-1, 0), and a
    // world velocity of (1, 0) becomes (0, -1), a fall.
    gravityTransform.xAxis = {right.x, up.x};
    gravityTransform.yAxis = {right.y, up.y};
    inverseGravityTransform.xAxis = Vector3(right);
    inverseGravityTransform.yAxis = Vector3(up);
}

void CharacterEntity::SetAlignedVelocityFromVelocity() {
    alignedVelocity = gravityTransform.Direction(velocity);
}
void CharacterEntity::SetVelocityFromAlignedVelocity() {
    velocity = inverseGravityTransform.Direction(alignedVelocity);
}

void CharacterEntity::SetVelocity(Vector2 value) {
    velocity = value;
    // With the timer below, the ground can't catch the character again before the new velocity has
    // carried it off.
    onGround = false;
    overwriteVelocity = true;
    noGroundTimer = NO_GROUND_TIMER;
}

// --- The step

// A little above the ground on which it was placed.
void CharacterEntity::Prepare() { pos.y += 0.01f; }

void CharacterEntity::Step(float dt) {
    // What was found about caves holds for the place PostStep noted; anything that has moved the
    // character since makes it stale.
    if (pos != cavesPos) caves = nullptr;
    // Timers run before the return below, so they also pass while the game isn't running or the
    // character is dead.
    if (logicState == CharacterLogicState::DEAD) RunDown(logicStateDuration, dt);
    RunDown(noGroundTimer, dt);
    RunDown(invulnerableToUnitsTimer, dt);

    bool isRunning =
        game->logicState == GameLogicState::PLAYING || game->logicState == GameLogicState::ENDING;
    if (!isRunning || IsDead()) {
        velocity = {};
        return;
    }
    // The flags still tell of the last physics step here. Asked after ClearContacts, they would
    // open the locks while the character still touches the pad.
    if (!onDoubleJumper) doubleJumperLocked = false;
    if (!onDasher) dashLocked = false;

    // Input, friction and air control work in the frame of gravity; booster, dash and gravity then
    // work on the world velocity, so the two conversions must enclose the first group.
    SetAlignedVelocityFromVelocity();
    UpdateInput(dt);
    if (onGround && IsZero(boosterDirection)) alignedVelocity *= groundFriction;
    if (!onGround && !inFloatingZone) ApplyAirControl(dt);
    if (onGrabber) alignedVelocity.y = std::max(alignedVelocity.y, -MAX_GRABBER_FALL_SPEED);
    SetVelocityFromAlignedVelocity();

    if (onGround && !IsZero(boosterDirection)) ApplyBooster(dt);
    // Comes after the booster because it replaces the velocity, and before gravity because it
    // switches that off for this step.
    if (dashDuration > 0) ApplyDash(dt);
    ApplyGravity(dt);
    if (-Dot(velocity, gravityDir) < CANCEL_JUMP_VELOCITY) canCancelJump = false;
    // Last among the readers of the contact flags: whatever ran after it would see no ground, pads
    // or zones.
    ClearContacts();
    // Who has stood in the finish since the countdown is there with the first step.
    if (logicState == CharacterLogicState::WON && game->time > 0) game->End();
}

void CharacterEntity::ApplyAirControl(float dt) {
    if (hooked || usingFan || usingSlingshot) return;
    // Speed in the faced direction, negative when drifting backwards. Below MIN_AIR_SPEED it is
    // raised to that value at most; above MAX_AIR_SPEED it decays, but not below it.
    float forward = alignedVelocity.x * float(direction);
    if (forward < MIN_AIR_SPEED) forward = std::min(forward + AIR_ACCEL * dt, MIN_AIR_SPEED);
    if (forward > MAX_AIR_SPEED && dashDuration == 0) {
        forward = std::max(forward * AIR_FRICTION, MAX_AIR_SPEED);
    }
    alignedVelocity.x = forward * float(direction);
}

void CharacterEntity::ApplyBooster(float dt) {
    // Points left on flat ground: the normal (0, 1) gives (-1, 0). The two branches mirror each
    // other, so either sign works, and a speed already past BOOSTER_SPEED is left as it is.
    Vector2 tangent{-groundNormal.y, groundNormal.x};
    float speed = Dot(velocity, tangent), push = Dot(boosterDirection, tangent);
    if (speed < BOOSTER_SPEED && push > 0) {
        velocity = tangent * std::min(speed + BOOST_ACCEL * dt, BOOSTER_SPEED);
    } else if (speed > -BOOSTER_SPEED && push < 0) {
        velocity = tangent * std::max(speed - BOOST_ACCEL * dt, -BOOSTER_SPEED);
    }
}

void CharacterEntity::ApplyDash(float dt) {
    RunDown(dashDuration, dt);
    antiGravityFactor = std::max(antiGravityFactor, 1.0f);
    // Fades with the time left: halfway through it is midway between the two speeds, and at the
    // end DASH_MIN_SPEED.
    float speed = DASH_MIN_SPEED + (DASH_MAX_SPEED - DASH_MIN_SPEED) * dashDuration / DASH_DURATION;
    velocity = Rotated({1, 0}, dashRotation) * speed;
}

void CharacterEntity::ApplyGravity(float dt) {
    Vector2 pull = gravity;
    if (onGround) {  // what lies along the ground only as far as it is slippery
        Vector2 into = groundNormal * Dot(groundNormal, gravity);
        // With full grip just the part into the ground remains, so the character doesn't slide
        // down a slope; at friction 1 the whole of gravity pulls.
        pull = into + (gravity - into) * MathUtils::Clamp(groundFriction, 0.0f, 1.0f);
    }
    velocity += pull * ((1 - antiGravityFactor) * dt);
    antiGravityFactor = 0;
}

// The contacts of the coming physics step set them again.
void CharacterEntity::ClearContacts() {
    prevBoosterDirection = boosterDirection;
    prevInFloatingZone = inFloatingZone;
    onGround = hasContact = onGrabber = inFloatingZone = canJumpOutFloatingZone = false;
    onDoubleJumper = onFan = onDasher = onSlingshot = false;
    boosterDirection = {};
}

void CharacterEntity::PostStep(float dt) {
    if (std::abs(velocity.x) < 0.001f) velocity.x = 0;
    if (std::abs(velocity.y) < 0.001f) velocity.y = 0;
    // At 1/60 s this turns half of the remaining way; from 1/30 s on it arrives at once.
    spriteRotation = MathUtils::LerpAngleUnclamped(
        spriteRotation, TargetSpriteRotation(), MathUtils::Clamp(dt * 30, 0.0f, 1.0f));
    isPutOnLine = false;
    if (logicState == CharacterLogicState::NORMAL && (IsCaught() || IsFallingAway())) Die();
    cavesPos = pos;
    // In the air the last footing is kept as it was.
    if (!onGround) return;
    lastGroundSet = true;
    lastGroundPos = pos;
    lastGround = CurrentFooting();
}

float CharacterEntity::TargetSpriteRotation() const {
    // The normal turned to lie along the ground: (0, 1) becomes (1, 0), an angle of 0 on flat
    // ground.
    if (onGround) return SignedAngle({1, 0}, {groundNormal.y, -groundNormal.x});
    if (onGrabber && Dot(velocity, gravity) > 0) return gravityAngle;
    if (hooked) {
        bool isTurningLeft = Cross(Normalized(pos - hookAnchor), velocity) > 0;
        return gravityAngle + (isTurningLeft ? -MAX_ROTATION : MAX_ROTATION);
    }
    if (usingSlingshot) return TiltTowards(Normalized(slingshotAnchor - pos));
    if (velocity.LengthSquared() > 1e-6f) return TiltTowards(velocity);
    return spriteRotation;
}

float CharacterEntity::TiltTowards(Vector2 heading) const {
    // Measured from the facing, so moving straight left while facing left is no tilt; the limits
    // lie around gravityAngle, which keeps the sprite upright to gravity.
    return MathUtils::ClampAngleBetweenValues(
        SignedAngle({float(direction), 0}, heading), gravityAngle - MAX_ROTATION,
        gravityAngle + MAX_ROTATION);
}

// --- Contacts

void CharacterEntity::OnContact(const Contact& contact) {
    if (!game) return;
    bool isExit = contact.phase == ContactPhase::EXIT;
    // An exit counts even for a disabled contact, but not while the game's time is still 0.
    if (isExit ? game->time == 0 : !contact.isEnabled) return;
    if (game->levelData->ravuLevel && objectRef) game->AddCollision(contact.phase, *objectRef, contact);
    if (!contact.other) return;

    if (contact.isTrigger) {
        TouchTrigger(contact);
    } else if (!isExit && !partialSimulation) {
        if (contact.phase == ContactPhase::ENTER) HitSolid(contact);
        // Runs on stay as well as on enter, because Step clears onGround and a resting contact has
        // to set it again.
        DetectGround(contact);
        hasContact = true;
    }
}

void CharacterEntity::HitSolid(const Contact& contact) {
    // The tag Unit is asked first, so a unit inside a deadly group goes to CollideWithUnit and
    // doesn't kill here.
    if (contact.OtherTag() == "Unit") {
        CollideWithUnit(*contact.other->object);
    } else if (IsDeadly(contact.other->object)) {
        Die();
    }
}

void CharacterEntity::TouchTrigger(const Contact& contact) {
    std::string_view tag = contact.OtherTag();
    const Object& other = *contact.other->object;
    // A record has everything else, and only it knows what has come of a contact.
    if (partialSimulation && tag != "Trigger" && tag != "Button" && tag != "GravityPortal") return;
    // One bit per phase, so a reaction can ask for several: phase number 2 is the bit 4.
    int phase = 1 << int(contact.phase);  // as TouchReaction::Phases
    // Doesn't stop at the first match; several reactions to one tag run in the order of the table.
    for (const TouchReaction& reaction : ObjectKinds::Touches()) {
        if (reaction.tag == tag && (reaction.phases & phase)) reaction.react(*this, other);
    }
}

void CharacterEntity::DetectGround(const Contact& contact) {
    // The timer lets bumps and bounces leave the ground while their contact still lasts.
    if (IsDead() || noGroundTimer > 0) return;
    float grip = contact.OtherTag() == "Ice" ? 1 - ICE_FRICTION : 1;
    if (game->levelData->ravuLevel) {
        // What belongs to the scene and not to the level is ordinary ground.
        const RavuObjectRef* ground = game->GetRavuObjectInParent(contact.other->object);
        grip = ground ? ground->GetFloatProperty(RavuPrefabPropertyId::FRICTION, *game->levelData) : 1;
        if (!std::isfinite(grip)) grip = 1;
    }
    // Ground can't do more than hold the character: below 0 it would throw them to and fro.
    float slipperiness = std::max(1 - grip, 0.0f);
    // Slippery ground has its own limit: slipperiness 0 asks for MIN_NORMAL_Y, 1 for
    // ICE_MIN_NORMAL_Y, and 0.5 for the middle.
    float threshold =
        MIN_NORMAL_Y + (ICE_MIN_NORMAL_Y - MIN_NORMAL_Y) * MathUtils::Clamp(slipperiness, 0.0f, 1.0f);
    for (const ContactPoint& point : contact.points) {
        // In the frame of gravity y is the cosine of the slope, so a 60 degree slope gives 0.5.
        // The first point above the limit decides, and the rest are not looked at.
        if (gravityTransform.Direction(point.normal).y <= threshold) continue;
        onGround = true;
        groundNormal = point.normal;
        // The share of speed that Step keeps, so 0 is full grip. A negative grip of -0.5 gives
        // 1.5, which is why ApplyGravity clamps it.
        groundFriction = slipperiness;
        if (grip == 0) dashDuration = 0;
        return;
    }
}

}
