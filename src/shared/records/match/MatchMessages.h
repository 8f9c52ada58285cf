// What players and the match server tell each other: texts are JSON records whose "type" is a name of the
// first list, binary frames begin with a number of the second.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(
    SocketJsonMessageType, PING, PONG, LEAVE, RUN, PRACTICE_UPDATE, PRACTICE_NOT_FOUND,
    PRACTICE_MAX_PLAYERS_REACHED, RACE_UPDATE, TEAM_RACE_UPDATE, TEAM_SURVIVAL_RACE_UPDATE,
    ROUNDS_RACE_UPDATE, CUP_UPDATE, CUP_QUALIFICATION_RUN, CUP_ROUND_RUN, CUP_SPECTATE, CUP_NOT_FOUND,
    CUP_MAX_PLAYERS_REACHED, AUTHOR_CANNOT_PARTICIPATE, EMOTE, GAME_EVENT, GAME_EVENT_ACK)

// Snapshots of the runners, by mode, the whole run of a bot, and what only those who watch need.
DESCRIBED_ENUM(
    SocketBinaryMessageType, SNAPSHOT, BOT_RUN, CUP_SNAPSHOT, TEAM_SURVIVAL_SNAPSHOT,
    SNAPSHOT_WITH_VERSION_DEPRECATED, CUP_SNAPSHOT_WITH_VERSION_DEPRECATED,
    TEAM_SURVIVAL_SNAPSHOT_WITH_VERSION_DEPRECATED, PRACTICE_SNAPSHOT, ROUNDS_RACE_SNAPSHOT,
    TEAM_RACE_SNAPSHOT, SNAPSHOT_DETAILS)

// What members of a team do to each other's games.
DESCRIBED_ENUM(
    GameEventType, REVIVE, REVIVE_ALL, DEATH, FINISH, ACTIVATE, ACTIVATE_RAVU_SCRIPT, DAMAGE, CHANGE_LEVEL)

}
