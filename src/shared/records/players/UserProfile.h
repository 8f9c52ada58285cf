// What a player's profile shows, to others and to the player.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

// A declaration is enough here, because the constructor below takes the inventory by reference.
// Code that reads its fields needs the full type.
struct UserInventory;

struct UserProfile {
    std::string id;
    std::string displayName, clubName;
    int level = 0, xp = 0;
    int scienceLevel = 0, scienceXp = 0;
    std::string profileBackground;
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
    int trophies = 0;
    std::string league;
    int maxTrophies = 0;
    std::string maxLeague;
    MedalCountersByType medals;
    UserStats stats;
    std::string clubId;
    std::vector<UserBadge> badges;
    std::vector<CosmeticShowcase> showcases;
    int competitive1v1Elo = 0, competitive1v1LeagueNum = 0;
    int competitive1v1MaxElo = 0, competitive1v1MaxLeagueNum = 0;
    DateTime competitive1v1LastParticipationDate;
    UserCompetitive1v1EventStats competitive1v1Stats;
    // An empty optional means that there are no ranked stats at all, which differs from stats that
    // are all zero. Check it before reading.
    std::optional<UserRankedStats> rankedStats;
    int platinumTrophies = 0;
    std::optional<UserRanked> userRanked;
    int rankedPosition = 0;

    // This has to be spelled out, because declaring the constructor below takes away the implicit
    // one. It leaves the numbers at 0 and both optionals empty.
    UserProfile() = default;
    // The signed-in player's own.
    UserProfile(
        const User& user, const UserInventory& inventory, std::optional<UserRanked> userRanked,
        int rankedPosition);
};
// The list is kept by hand: a member added above has to be named here too to become part of the
// description.
DESCRIBE(
    UserProfile, id, displayName, clubName, level, xp, scienceLevel, scienceXp, profileBackground, playerIcon,
    skin, gliderSkin, hookSkin, trail, secondaryTrail, trophies, league, maxTrophies, maxLeague, medals,
    stats, clubId, badges, showcases, competitive1v1Elo, competitive1v1LeagueNum, competitive1v1MaxElo,
    competitive1v1MaxLeagueNum, competitive1v1LastParticipationDate, competitive1v1Stats, rankedStats,
    platinumTrophies, userRanked, rankedPosition)
JSON_COMPILED_ONCE(UserProfile)

}
