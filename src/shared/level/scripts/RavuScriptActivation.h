// What starts a script: the kind of trigger and the values that narrow it down.
#pragma once

#include "src/shared/level/scripts/RavuValue.h"

namespace Brastel {

// Levels store it by number: new kinds go to the end.
DESCRIBED_ENUM(
    RavuScriptActivationType, LEVEL_START, LEVEL_START_ONCE, EVERY_FRAME, EVERY_INTERVAL, COLLISION_ENTER,
    COLLISION_STAY, COLLISION_EXIT, COOP_GROUP_UP, OBJECT_ACTIVATE, OBJECT_DEACTIVATE, OBJECT_DAMAGED,
    OBJECT_DEATH, OBJECT_REVIVE, PLAYER_JUMP, PLAYER_FLAG_HIT, PLAYER_BUMPER_JUMP, PLAYER_BOOST_START,
    PLAYER_SWING_START, PLAYER_SWING_END, PLAYER_SWING_JUMP, PLAYER_DOUBLE_JUMP, PLAYER_DASH,
    PLAYER_GLIDER_START, PLAYER_FLOATING_ZONE_ENTER, PLAYER_FLOATING_ZONE_EXIT, PLAYER_FLOATING_ZONE_JUMP,
    PLAYER_GRAVITY_PORTAL_HIT, PLAYER_INPUT_ON_OBJECT, INPUT_DOWN, INPUT_DOWN_LEFT, INPUT_DOWN_RIGHT,
    INPUT_HELD, INPUT_HELD_LEFT, INPUT_HELD_RIGHT, INPUT_RELEASED, INPUT_RELEASED_LEFT, INPUT_RELEASED_RIGHT,
    LEVEL_END, LEVEL_COUNTDOWN_END, POINTER_DOWN, POINTER_HELD, POINTER_RELEASED, PLAYER_SLINGSHOT_START,
    PLAYER_SLINGSHOT_END)

using RavuScriptActivationPropertySpec = RavuValuePropertySpec;
using RavuScriptActivationSpec = RavuValueSpec;

struct RavuScriptActivation {
    RavuScriptActivationType type = RavuScriptActivationType::LEVEL_START;
    RecordList<RavuValue> values;  // one for each property of the spec

    // Both throw an ArgumentError for a type outside the enumeration.
    const RavuScriptActivationSpec& GetSpec() const;
    // Levels from strangers may lack values: throws a ScriptError then.
    const RavuValue& Value(size_t index) const;
};

// A new trigger with its default values.
std::shared_ptr<RavuScriptActivation> Create(RavuScriptActivationType type);

}
