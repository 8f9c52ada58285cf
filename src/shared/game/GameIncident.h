// What happened in the current step, for the scripts that wait for it.
#pragma once

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"

namespace Brastel {

struct RavuObjectRef;

struct CollisionData {
    RavuObjectRef* sourceObjectRef = nullptr;  // the one whose reporter saw the contact
    RavuObjectRef* collidedObjectRef = nullptr;
    Vector2 point, normal;  // (0, 0) where a trigger takes part
};

DESCRIBED_ENUM(
    GameIncidentType, OBJECT_ACTIVATE, OBJECT_DEACTIVATE, OBJECT_DAMAGED, OBJECT_DEATH, OBJECT_REVIVE,
    PLAYER_JUMP, PLAYER_FLAG_HIT, PLAYER_BUMPER_JUMP, PLAYER_BOOST_START, PLAYER_SWING_START,
    PLAYER_SWING_END, PLAYER_SWING_JUMP, PLAYER_DOUBLE_JUMP, PLAYER_DASH, PLAYER_GLIDER_START,
    PLAYER_FLOATING_ZONE_ENTER, PLAYER_FLOATING_ZONE_EXIT, PLAYER_FLOATING_ZONE_JUMP,
    PLAYER_GRAVITY_PORTAL_HIT, PLAYER_SLINGSHOT_START, PLAYER_SLINGSHOT_END)

struct GameIncident {
    GameIncidentType type{};
    RavuObjectRef* sourceObjectRef = nullptr;  // whom it happened to
    float damageAmount = 0;
};

}
