// What a player is doing right now, as friends see it.
#pragma once

#include <string>

#include "engine/base/Color.h"
#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"

namespace Brastel {

// UNSUPPORTED: one that this version doesn't know.
DESCRIBED_ENUM(
    PresenceState, UNSUPPORTED, OFFLINE, MENU, EDITOR, QUEUE, PRACTICE, ONLINE_RACE, CUP_RACE,
    TEAM_SURVIVAL_RACE, LOBBY_PRACTICE, LOBBY_RACE, LOBBY_TEAM_RACE, LOBBY_TEAM_SURVIVAL_RACE,
    LOBBY_ROUNDS_RACE, COMPETITIVE_1V1_RACE, COMPETITIVE_2V2_ROUNDS_RACE)
UNKNOWN_NAMES_READ_AS_ZERO(PresenceState)

struct UserPresence {
    PresenceState state{};
    DateTime date;  // of the last change
    Json data;      // depends on the state

    std::string GetText(DateTime now) const;
    Color GetColor() const;
};
DESCRIBE(UserPresence, state, date, data)

}
