// The ids of the levels that come with the game, in the groups of the catalogue of built-in levels:
// content/data/levelIds.json. It is for those who make levels; the game itself asks the catalogue.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"

namespace Brastel {

struct OfficialLevelIds {
    int32_t generation = 0;
    std::vector<std::string> easyLevelIds, mediumLevelIds, hardLevelIds;
};
DESCRIBE(OfficialLevelIds, generation, easyLevelIds, mediumLevelIds, hardLevelIds)

struct SeasonLevelIds {
    int32_t season = 0;
    std::vector<std::string> levelIds;
};
DESCRIBE(SeasonLevelIds, season, levelIds)

struct LevelIds {
    std::vector<std::string> tutorialLevelIds;
    std::vector<OfficialLevelIds> officialLevels;
    std::vector<SeasonLevelIds> seasonLevels;
    std::vector<std::string> eventLevelIds;
};
DESCRIBE(LevelIds, tutorialLevelIds, officialLevels, seasonLevels, eventLevelIds)

}
