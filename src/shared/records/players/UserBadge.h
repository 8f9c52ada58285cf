// The badges on a player's profile.
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"

namespace Brastel {

// UNSUPPORTED: one that this version doesn't know.
DESCRIBED_ENUM(
    BadgeType, UNSUPPORTED, SEASON_WINNER, CUP, SEASON_LEVEL_MAKER, CUP_LEVEL_MAKER, CLUB_LEAGUE_LEVEL_MAKER,
    STOCK_LEVEL_MAKER, ZPT_LEVEL_MAKER, EVENT_LEVEL_MAKER, HALLOWEEN_RACE_WINNER, CHRISTMAS_RACE_WINNER,
    SPACE_RACE_WINNER, COMPETITIVE_1V1_WINNER, COMPETITIVE_2V2_WINNER, ZPT_WINNER)
UNKNOWN_NAMES_READ_AS_ZERO(BadgeType)

struct UserBadge {
    std::string id;
    BadgeType type{};
    DateTime date;
    bool favorite = false;
    bool seen = false;
    Json data;  // depends on the type
};
DESCRIBE(UserBadge, id, type, date, favorite, seen, data)

}
