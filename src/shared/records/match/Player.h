// Who plays in a game: the base of the player records of every mode.
#pragma once

#include <climits>
#include <string>

#include "engine/data/Describe.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

struct Player {
    int playerId = 0;  // in this game; snapshots and ghosts carry it
    std::string id;    // of the user
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
};
DESCRIBE(
    Player, playerId, id, displayName, clubName, country, playerIcon, skin, gliderSkin, hookSkin, trail,
    secondaryTrail)

// Stands for a player whose record isn't known, such as a ghost of a large cup.
struct GenericPlayer : Player {
    explicit GenericPlayer(int playerId);
};

// Orders standings: players without a place (a negative position) come last.
inline int SortValueOf(int position) { return position >= 0 ? position : INT_MAX; }

}
