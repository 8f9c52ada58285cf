// Positions by time, as all modes give them.
#pragma once

#include <algorithm>
#include <vector>

namespace Brastel {

// The fastest gets 0. Equal times share a position, and the next one counts all before it: 0, 0, 2. Who has
// no time gets -1.
template <class Player>
void SetPositions(const std::vector<Player*>& players) {
    for (Player* player : players) {
        player->position =
            player->time < 1
                ? -1
                : int(std::ranges::count_if(
                      players,
                      [&](const Player* other) { return other->time > 0 && other->time < player->time; }));
    }
}

}
