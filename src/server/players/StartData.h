// What a client learns when its player starts the game.
#pragma once

#include <optional>
#include <string>

#include "engine/data/Json.h"
#include "src/shared/records/levels/Ranked.h"

namespace Brastel {

class Server;

// For that version of the game. The player's records don't change.
Json MakeInitialData(Server& server, const std::string& userId, const std::string& appVersion);

struct RankedStanding {
    std::optional<UserRanked> results;  // null before ranked levels are unlocked
    int position = -1;
};
RankedStanding GetRankedStanding(Server& server, const std::string& userId);

}
