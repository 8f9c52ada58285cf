// What a character carries from one step to the next: all that a snapshot needs to put it back into a run.
//
// "On" and "in" flags tell what the last physics step has touched; they live until the end of the next step.
// Angles are degrees. Counters are advanced at events, for views to show them once.
#pragma once

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"
#include "src/shared/game/Sequence.h"
#include "src/shared/game/entities/EntityState.h"

namespace Brastel {

DESCRIBED_ENUM(CharacterLogicState, NORMAL, WON, DEAD, REVIVE)  // REVIVE: waits for a team-mate

struct CharacterState {
    CharacterLogicState logicState{};
    float logicStateDuration = 0;  // DEAD: seconds until it may be revived

    int32_t direction = 1;  // where it faces along the ground: 1 or -1
    bool overwriteTransform = false;
    Vector2 velocity;
    bool overwriteVelocity = false;  // `velocity` holds, not what the physics have made of it

    bool jumpLocked = false;  // this press of the button has been used
    bool canCancelJump = false;
    Sequence jumpCounter{3}, bumperCounter{3}, switcherCounter{3};

    bool onGround = false;
    Vector2 groundNormal;
    float groundFriction = 0;  // how slippery: 0 full grip, 1 ice
    float noGroundTimer = 0;   // seconds in which it finds no ground
    bool hasContact = false;
    float spriteRotation = 0;

    bool onGrabber = false;
    Vector2 boosterDirection;

    bool hooked = false;
    Vector2 hookAnchor;
    float hookLength = 0;

    bool onDoubleJumper = false;
    Sequence doubleJumperCounter{3};
    bool doubleJumperLocked = false;

    int32_t laps = 0;

    bool onFan = false;
    float fanRotation = 0;  // from straight up
    bool usingFan = false, fanLocked = false;

    bool onDasher = false;
    float dasherRotation = 0;
    bool dashLocked = false;
    float dashRotation = 0;
    float dashDuration = 0;  // seconds left; 0: doesn't dash

    float antiGravityFactor = 0;  // the share of gravity that this step leaves out

    bool inFloatingZone = false, canJumpOutFloatingZone = false, goingUpInFloatingZone = false;

    float invulnerableToUnitsTimer = 0;
    int32_t checkpointEntityId = 0;  // 0: none reached yet
    Sequence clearTrailCounter{3}, gravityPortalCounter{3};

    bool onSlingshot = false;
    Vector2 slingshotAnchor;
    bool usingSlingshot = false;
};
DESCRIBE(
    CharacterState, logicState, logicStateDuration, direction, overwriteTransform, velocity,
    overwriteVelocity, jumpLocked, canCancelJump, jumpCounter, bumperCounter, switcherCounter, onGround,
    groundNormal, groundFriction, noGroundTimer, hasContact, spriteRotation, onGrabber, boosterDirection,
    hooked, hookAnchor, hookLength, onDoubleJumper, doubleJumperCounter, doubleJumperLocked, laps, onFan,
    fanRotation, usingFan, fanLocked, onDasher, dasherRotation, dashLocked, dashRotation, dashDuration,
    antiGravityFactor, inFloatingZone, canJumpOutFloatingZone, goingUpInFloatingZone,
    invulnerableToUnitsTimer, checkpointEntityId, clearTrailCounter, gravityPortalCounter, onSlingshot,
    slingshotAnchor, usingSlingshot)

struct CharacterEntityState : EntityState, CharacterState {};

}
