// The levels that come with the game.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/LevelTimes.h"

namespace Brastel {

struct LocalLevel;

struct StockLevel : LevelTimes {
    std::string id;
    int version = 1;
    std::string name;
    int laps = 0;
    std::string group;  // names its content folder
    std::string authorId, authorDisplayName;
    std::string requiredAppVersion = "1.0";
    bool ravuLevel = false;  // of objects instead of tiles

    StockLevel();  // with a new id
    explicit StockLevel(const LocalLevel& level);
    LocalLevel ToLocalLevel() const;
    // A new level of the player that begins as this one.
    LocalLevel ToNewLocalLevel() const;
};
DESCRIBE(
    StockLevel, id, version, name, authorTime, authorLapTimes, silverMedalTime, goldMedalTime, laps, group,
    authorId, authorDisplayName, requiredAppVersion, ravuLevel)

DESCRIBED_ENUM(OfficialLevelDifficulty, EASY, MEDIUM, HARD)

struct OfficialLevels {
    std::vector<StockLevel> easyLevels, mediumLevels, hardLevels;

    const std::vector<StockLevel>& OfDifficulty(OfficialLevelDifficulty difficulty) const;
};
DESCRIBE(OfficialLevels, easyLevels, mediumLevels, hardLevels)

struct StockLevels {
    std::vector<StockLevel> tutorialLevels;
    OrderedMap<int, OfficialLevels> officialLevels;         // by generation
    OrderedMap<int, std::vector<StockLevel>> seasonLevels;  // by season
    std::vector<StockLevel> eventLevels;

    const StockLevel* Find(std::string_view id) const;  // null for any other level
    std::vector<const StockLevel*> GetAll() const;      // in the order in which Find searches them

    int GetTutorialLevelIndex(std::string_view id) const;  // -1 when it is none
    bool IsTutorialLevel(std::string_view id) const { return GetTutorialLevelIndex(id) >= 0; }
    bool IsEasyLevel(std::string_view id) const { return IsOfficial(id, &OfficialLevels::easyLevels); }
    bool IsMediumLevel(std::string_view id) const { return IsOfficial(id, &OfficialLevels::mediumLevels); }
    bool IsHardLevel(std::string_view id) const { return IsOfficial(id, &OfficialLevels::hardLevels); }
    bool IsSeasonLevel(std::string_view id) const;
    int GetOfficialLevelCount() const;  // of all generations, as their medals count

private:
    bool IsOfficial(std::string_view id, std::vector<StockLevel> OfficialLevels::* difficulty) const;
};
DESCRIBE(StockLevels, tutorialLevels, officialLevels, seasonLevels, eventLevels)

}
