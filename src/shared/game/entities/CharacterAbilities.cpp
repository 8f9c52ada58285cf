// What a press of the button does, and what pads and zones do to the character.
#include <algorithm>

#include "src/shared/core/MathUtils.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityEvents.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Slingshot.h"

namespace Brastel {

// --- The button

void CharacterEntity::UpdateInput(float dt) {
    // The jump goes first and sets jumpLocked and fanLocked, so a press that it uses up can't also
    // grab a hook, start the fan or load a slingshot in the same step.
    UpdateJump();
    if (inFloatingZone) UpdateFloatingZone();
    UpdateHook();
    UpdateFan();
    UpdateSlingshot(dt);
}

// jumpLocked marks a press as used: while the button stays down nothing new starts from it, and
// the first step with the button up opens it again.
void CharacterEntity::UpdateJump() {
    if (game->inputState.jump) {
        if (CanJump()) {
            Jump(1, false);
        } else if (!jumpLocked && onDasher && !dashLocked) {
            Dash();
        }
    } else if (jumpLocked) {
        jumpLocked = false;
        // Letting go early ends the rise at once. Step clears canCancelJump when the upward speed
        // has dropped below CANCEL_JUMP_VELOCITY, so a late release changes nothing.
        if (canCancelJump) alignedVelocity = {alignedVelocity.x * CANCEL_JUMP_FACTOR, 0};
        canCancelJump = false;
    }
}

bool CharacterEntity::CanJump() const {
    // On a fan the press is left to UpdateFan. A double jumper counts once per touch, until Step
    // finds the character off it and unlocks it.
    return !jumpLocked && !onFan &&
           (onGround || onGrabber || canJumpOutFloatingZone || (onDoubleJumper && !doubleJumperLocked));
}

void CharacterEntity::Jump(float impulseFactor, bool swingJump) {
    // The kinds exclude each other in this order: on the ground a grabber or double jumper makes
    // no difference, and a wall jump wins over a double jump.
    bool isWallJump = onGrabber && !onGround;
    bool isDoubleJump = !isWallJump && onDoubleJumper && !onGround;
    bool isZoneJump = !isWallJump && !isDoubleJump && canJumpOutFloatingZone;
    bool canCancel = !isDoubleJump && !isZoneJump;
    if (isWallJump) direction = -direction;
    if (isDoubleJump) {
        doubleJumperCounter.Next();
        doubleJumperLocked = true;
        impulseFactor *= 1.1f;
    }

    if (int32_t steered = game->inputState.direction; onGround && steered != 0) {
        // Turns the steering into the character's own frame. With gravity pointing up, its forward
        // at direction 1 is the world's left, so the sign flips. With sideways gravity a positive
        // input ends as up in the world on either side.
        bool isUpright = std::abs(gravityDir.y) >= std::abs(gravityDir.x);
        bool isMirrored = isUpright ? gravityDir.y > 0 : gravityDir.x <= 0;
        direction = isMirrored ? -steered : steered;
    }

    // Facing right this is (0.6, 0.8): sideways 0.6 and upwards 0.8 of the impulse, before the
    // slope turns it.
    Vector2 heading = Normalized({0.75f * float(direction), 1});
    // A slope turns the jump by a tenth of its tilt.
    if (onGround) Rotate(heading, 0.1f * SignedAngle(-gravity, groundNormal));
    pos += inverseGravityTransform.Direction(heading) * 0.1f;
    spriteRotation = gravityAngle + float(direction) * MAX_ROTATION;

    bool movesForward = (alignedVelocity.x >= 0 ? 1 : -1) == direction;
    Vector2 impulse = heading * (impulseFactor * JUMP_IMPULSE);
    // Takes the faster of the present speed and the impulse in the faced direction, so a jump
    // never slows a run, and speed the other way is dropped.
    alignedVelocity.x =
        direction > 0 ? std::max(alignedVelocity.x, impulse.x) : std::min(alignedVelocity.x, impulse.x);
    if (onGround && groundFriction > 0 && movesForward) {
        // Sliding up a slippery slope carries the jump higher.
        float carried = alignedVelocity.y + JUMP_IMPULSE / 2 * impulseFactor;
        // With factor 1 and no turn by the slope, the impulse gives 0.8 of JUMP_IMPULSE upwards
        // and the slide adds 0.5 to its own rise, so this needs a rise above 0.3 of JUMP_IMPULSE.
        // Such a jump can't be cut short.
        if (carried > impulse.y) canCancel = false;
        alignedVelocity.y = std::max(carried, impulse.y);
    } else {
        alignedVelocity.y = std::max(alignedVelocity.y, impulse.y);
    }

    jumpLocked = true;
    canCancelJump = canCancel;
    jumpCounter.Next();
    // onGround has to go here: Step multiplies the velocity by groundFriction right after the
    // input, and on ground with full grip that would wipe out the jump.
    onGround = hasContact = onGrabber = canJumpOutFloatingZone = onDoubleJumper = false;
    fanLocked = true;
    // A running dash would replace the jump's velocity in ApplyDash.
    dashDuration = 0;

    if (swingJump) ReportIncident(*this, GameIncidentType::PLAYER_SWING_JUMP);
    if (isDoubleJump) ReportIncident(*this, GameIncidentType::PLAYER_DOUBLE_JUMP);
    if (isZoneJump) ReportIncident(*this, GameIncidentType::PLAYER_FLOATING_ZONE_JUMP);
    if (!swingJump && !isDoubleJump && !isZoneJump) ReportIncident(*this, GameIncidentType::PLAYER_JUMP);
}

void CharacterEntity::Bounce() {
    // Jump works on alignedVelocity, so the velocity is turned into the frame of gravity and back
    // around it.
    SetAlignedVelocityFromVelocity();
    Jump(0.75f, false);
    SetVelocityFromAlignedVelocity();
    // Must follow Jump, which sets it. The timer below keeps DetectGround from landing the
    // character again at once, and overwriteVelocity keeps SynchronizeEntity from restoring the
    // body's old velocity.
    canCancelJump = false;
    noGroundTimer = NO_GROUND_TIMER;
    overwriteVelocity = true;
}

void CharacterEntity::Dash() {
    dashDuration = DASH_DURATION;
    dashRotation = dasherRotation;
    FaceTowards(Rotated({1, 0}, dashRotation));
    // dashLocked holds until a step finds the character off the dasher, so one touch gives one
    // dash.
    jumpLocked = doubleJumperLocked = dashLocked = true;
    onDasher = false;
    ReportIncident(*this, GameIncidentType::PLAYER_DASH);
}

void CharacterEntity::UpdateFloatingZone() {
    // Split into angle and speed, so that the path can bend without losing speed.
    float angle = SignedAngle({1, 0}, alignedVelocity), speed = alignedVelocity.Length();
    goingUpInFloatingZone = game->inputState.jump && !jumpLocked;
    if (goingUpInFloatingZone) {
        // A factor of 1 switches gravity off in ApplyGravity, which then sets it back to 0;
        // whoever floats has to claim it anew each step.
        antiGravityFactor = std::max(antiGravityFactor, 1.0f);
        float target = direction > 0 ? FLOATING_ZONE_MOVE_ANGLE : 180 - FLOATING_ZONE_MOVE_ANGLE;
        angle = MathUtils::LerpAngleUnclamped(angle, target, FLOATING_ZONE_VELOCITY_ROTATION_FACTOR);
        // Closes a share of the gap to FLOATING_ZONE_UP_SPEED; someone already faster has no gap
        // and keeps their speed.
        speed += FLOATING_ZONE_VELOCITY_LENGTH_FACTOR * (std::max(speed, FLOATING_ZONE_UP_SPEED) - speed);
    }
    if (speed > MAX_FLOATING_ZONE_SPEED) speed *= FLOATING_ZONE_FRICTION;
    alignedVelocity = Rotated({1, 0}, angle) * speed;
}

void CharacterEntity::UpdateHook() {
    bool isHeld = game->inputState.jump;
    if (isHeld && !hooked && !jumpLocked) {
        if (const HookAnchorEntity* anchor = GetBestHookAnchor()) {
            jumpLocked = hooked = true;
            hookAnchor = anchor->object->Position().XY();
            hookLength = (pos - hookAnchor).Length();
            ReportIncident(*this, GameIncidentType::PLAYER_SWING_START);
        }
    }
    if (!hooked) return;

    Vector2 rope = Normalized(pos - hookAnchor);
    // At right angles to the rope, in the frame of gravity: hanging straight below the anchor
    // under normal gravity, the rope is (0, -1) and this is (1, 0).
    Vector2 across = gravityTransform.Direction(Vector2(-rope.y, rope.x));
    if (isHeld) {
        // The rope is rigid: the character is put back at its length, and the part of the speed
        // along it is removed.
        pos = hookAnchor + rope * hookLength;
        alignedVelocity = across * Dot(alignedVelocity, across);
        return;
    }
    hooked = false;
    ReportIncident(*this, GameIncidentType::PLAYER_SWING_END);
    // Leaps off when released while rising and swinging the way it faces; otherwise it just lets
    // go.
    if (alignedVelocity.y > 0 && Dot(across, alignedVelocity) * float(direction) > 0) {
        Jump(1, true);
        // The button is already up, so the next UpdateJump would cut this jump short if it could
        // be cancelled.
        canCancelJump = false;
    }
}

HookAnchorEntity* CharacterEntity::GetBestHookAnchor() const {
    HookAnchorEntity* best = nullptr;
    float bestDistance = 0;
    for (const Ref<HookAnchorEntity>& ref : hookAnchors) {
        HookAnchorEntity* anchor = ref.Get();
        if (!anchor) continue;
        Vector3 scale = anchor->object->Scale();
        // Scaled by the mean of both axes: radius 1 at scale 2 by 4 reaches 3. Distances stay
        // squared below, hence reach * reach.
        float reach = anchor->radius * (scale.x + scale.y) / 2;
        float distance = (anchor->object->Position().XY() - pos).LengthSquared();
        if (distance >= reach * reach || (best && distance >= bestDistance)) continue;
        best = anchor;
        bestDistance = distance;
    }
    return best;
}

void CharacterEntity::UpdateFan() {
    if (game->inputState.jump && onFan && !fanLocked) {
        UseFan();
        return;
    }
    usingFan = false;
    if (!game->inputState.jump) fanLocked = false;
}

void CharacterEntity::UseFan() {
    Vector2 up = Rotated({0, 1}, fanRotation);
    antiGravityFactor = std::max(antiGravityFactor, 1.0f);
    FaceTowards(up);
    // Closes 0.4 of the gap per step: from rest 0.4, then 0.64 of FAN_SPEED along the fan.
    alignedVelocity += (gravityTransform.Direction(up) * FAN_SPEED - alignedVelocity) * 0.4f;
    // Has to be asked before usingFan is set, or the start would go unreported.
    if (!usingFan) ReportIncident(*this, GameIncidentType::PLAYER_GLIDER_START);
    usingFan = jumpLocked = true;
    onGround = canCancelJump = false;
}

void CharacterEntity::UpdateSlingshot(float dt) {
    if (!game->inputState.jump) {
        if (usingSlingshot) ReportIncident(*this, GameIncidentType::PLAYER_SLINGSHOT_END);
        usingSlingshot = false;
        return;
    }
    Vector2 pull = gravityTransform.Direction(Normalized(slingshotAnchor - pos));
    if (!usingSlingshot && onSlingshot && !jumpLocked) {
        jumpLocked = usingSlingshot = true;
        // Starts from rest, so the pull alone decides the flight; it grows by slingshotAccel * dt
        // for as long as the button is held.
        alignedVelocity = {};
        if (pull.x != 0) direction = pull.x > 0 ? 1 : -1;
        ReportIncident(*this, GameIncidentType::PLAYER_SLINGSHOT_START);
    }
    if (!usingSlingshot) return;
    alignedVelocity += pull * (game->constants.slingshotAccel * dt);
    antiGravityFactor = std::max(antiGravityFactor, 1.0f);
}

// Keeps its facing when the direction in the world lies along gravity.
void CharacterEntity::FaceTowards(Vector2 heading) {
    // gravityNormal is the character's right in the world, so the sign of this product is the
    // facing.
    float along = Dot(heading, gravityNormal);
    if (std::abs(along) > 0.001f) direction = along > 0 ? 1 : -1;
}

// --- Pads and zones

void CharacterEntity::CollideWithBumper(const Object& touched) {
    const auto* bumper = touched.GetInParents<BumperEntity>();
    if (!bumper) return;
    Vector2 up = bumper->object->Up();
    // Sets the world velocity, since the next Step derives alignedVelocity from it;
    // overwriteVelocity protects it from the body's value until then.
    velocity = up * bumper->impulse;
    overwriteVelocity = true;
    FaceTowards(up);
    jumpLocked = true;
    onGround = hasContact = canCancelJump = false;
    bumperCounter.Next();
    noGroundTimer = NO_GROUND_TIMER;
    dashDuration = 0;
    ReportIncident(*this, GameIncidentType::PLAYER_BUMPER_JUMP);
}

void CharacterEntity::CollideWithSwitcher(const Object& touched) {
    const auto* switcher = touched.GetInParents<SwitcherEntity>();
    int32_t facing = switcher ? switcher->GetDirection(gravityNormal) : 0;
    // Compares with the facing before CollideWithSwitcherEnterOrStay turns it; afterwards both
    // would agree and nothing would be counted.
    if (facing != 0 && facing != direction) switcherCounter.Next();
}

void CharacterEntity::CollideWithSwitcherEnterOrStay(const Object& touched) {
    const auto* switcher = touched.GetInParents<SwitcherEntity>();
    int32_t facing = switcher ? switcher->GetDirection(gravityNormal) : 0;
    if (facing == 0) return;
    direction = facing;
    // ApplyDash takes its heading from dashRotation and not from direction, so a dash under way
    // has to be turned as well.
    if (dashDuration > 0) dashRotation = facing > 0 ? 0 : 180;
}

void CharacterEntity::CollideWithBooster(const Object& touched) {
    const auto* booster = touched.GetInParents<BoosterEntity>();
    if (!booster) return;
    boosterDirection = booster->object->Right() * float(booster->direction);
    // ClearContacts keeps the last step's booster here, so staying on one reports a single start.
    if (prevBoosterDirection == Vector2()) ReportIncident(*this, GameIncidentType::PLAYER_BOOST_START);
}

void CharacterEntity::CollideWithFan(const Object& touched) {
    const auto* fan = touched.GetInParents<FanEntity>();
    if (!fan) return;
    onFan = true;
    fanRotation = SignedAngle({0, 1}, fan->object->Up());
}

void CharacterEntity::CollideWithDasher(const Object& touched) {
    const auto* dasher = touched.GetInParents<DasherEntity>();
    if (!dasher) return;
    onDasher = true;
    dasherRotation = SignedAngle({1, 0}, dasher->object->Right());
}

void CharacterEntity::CollideWithSlingshot(const Object& touched) {
    const auto* slingshot = touched.GetInParents<Slingshot>();
    // While the slingshot is in use its anchor stays fixed, even if another one is touched.
    if (usingSlingshot || !slingshot || !slingshot->anchorTransform) return;
    onSlingshot = true;
    slingshotAnchor = slingshot->anchorTransform->Position().XY();
}

void CharacterEntity::CollideWithFloatingZone(const Object&) {
    inFloatingZone = true;
    if (!prevInFloatingZone) ReportIncident(*this, GameIncidentType::PLAYER_FLOATING_ZONE_ENTER);
}

void CharacterEntity::CollideWithFloatingZoneExit(const Object&) {
    // True when leaving against gravity. Step reads it once in UpdateInput and then clears it, so
    // the jump is open for a single running step.
    canJumpOutFloatingZone = Dot(velocity, gravity) < 0;
    ReportIncident(*this, GameIncidentType::PLAYER_FLOATING_ZONE_EXIT);
}

void CharacterEntity::CollideWithGravityPortal(const Object& touched) {
    const auto* portal = touched.GetInParents<GravityPortalEntity>();
    if (!portal) return;
    SetGravity(-gravity);
    // In a partial simulation only gravity turns; facing, counter and report are left out.
    if (partialSimulation) return;
    if (portal->reverseDirection) direction = -direction;
    gravityPortalCounter.Next();
    ReportIncident(*this, GameIncidentType::PLAYER_GRAVITY_PORTAL_HIT);
}

}
