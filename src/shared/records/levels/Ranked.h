// Ranked levels: official ones whose times earn speed points.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/LevelTimes.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

struct LocalLevel;

struct RankedLevel : LevelTimes {
    std::string id;
    int version = 0;
    std::string name;
    std::string creationDateStr, updateDateStr, packUpdateDateStr;  // round-trip texts
    int64_t championMedalTime = 0;
    int laps = 0;
    std::string authorId, authorDisplayName;
    bool ravuLevel = false;  // of objects instead of tiles

    RankedLevel() = default;
    explicit RankedLevel(const LocalLevel& level);
    LocalLevel ToLocalLevel() const;

    MedalType GetMedalType(int64_t time) const;  // at least bronze
};
DESCRIBE(
    RankedLevel, id, version, name, creationDateStr, updateDateStr, packUpdateDateStr, authorTime,
    authorLapTimes, silverMedalTime, goldMedalTime, championMedalTime, laps, authorId, authorDisplayName,
    ravuLevel)

struct RankedLevelPack {
    std::string id;
    LocalizedTexts names;
    int requiredSeason = 0;
    std::vector<RankedLevel> levels;
};
DESCRIBE(RankedLevelPack, id, names, requiredSeason, levels)

struct RankedLevels {
    std::vector<RankedLevelPack> packs;
};
DESCRIBE(RankedLevels, packs)
JSON_COMPILED_ONCE(RankedLevels)

// How times on one version of a level turn into speed points.
struct RankedLevelParams {
    std::string id;
    int version = 0;
    float maxSpeedPoints = 0, maxModeTime = 0, quadraticConstant = 0;
};
DESCRIBE(RankedLevelParams, id, version, maxSpeedPoints, maxModeTime, quadraticConstant)

struct UserRankedLevel {
    int64_t time = 0;  // the best
    float speedPoints = 0;
    DateTime date;
};
DESCRIBE(UserRankedLevel, time, speedPoints, date)

// A player's results.
struct UserRanked {
    float speedPoints = 0;
    OrderedMap<std::string, OrderedMap<int, UserRankedLevel>> levels;  // by level id, then by version

    // Results on versions that the catalogue no longer lists don't count. None while it isn't loaded.
    int GetChampionMedalCount(const RankedLevels* catalogue) const;
    int GetLevelsPlayed(const RankedLevels* catalogue) const;
};
DESCRIBE(UserRanked, speedPoints, levels)
JSON_COMPILED_ONCE(UserRanked)

struct RankedLevelInfo {
    RankedLevel rankedLevel;
    RankedLevelParams rankedLevelParams;
    UserRankedLevel userRankedLevel;
};
DESCRIBE(RankedLevelInfo, rankedLevel, rankedLevelParams, userRankedLevel)

struct RankedLeaderboardUser {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin;
    float speedPoints = 0;
};
DESCRIBE(RankedLeaderboardUser, id, displayName, clubName, country, playerIcon, skin, speedPoints)

struct RankedLeaderboard {
    std::vector<RankedLeaderboardUser> users;  // best first
};
DESCRIBE(RankedLeaderboard, users)

}
