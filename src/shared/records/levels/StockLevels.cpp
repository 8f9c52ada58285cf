/*
 * Converts bundled levels to and from local levels and answers lookups by id over the tutorial,
 * official, season and event lists. A general search goes through one flat list of pointers, while
 * the category checks look only into their own lists. The pointers and references handed out lead
 * into the vectors held here, so they last only as long as those vectors stay unchanged.
 */
#include "src/shared/records/levels/StockLevels.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

StockLevel::StockLevel() : id(Random::Guid()) {}

StockLevel::StockLevel(const LocalLevel& level)
    : LevelTimes(level),
      id(level.id),
      version(level.version),
      name(level.name),
      laps(level.laps),
      group(level.group),
      authorId(level.authorId),
      authorDisplayName(level.authorDisplayName),
      requiredAppVersion(level.requiredAppVersion),
      ravuLevel(level.ravuLevel) {}

LocalLevel StockLevel::ToLocalLevel() const {
    LocalLevel level;
    level.id = id;
    level.version = version;
    level.name = name;
    // The stock mark isn't a field of StockLevel, so it has to be set here.
    level.stock = true;
    static_cast<LevelTimes&>(level) = *this;
    level.laps = laps;
    level.group = group;
    level.authorId = authorId;
    level.authorDisplayName = authorDisplayName;
    level.requiredAppVersion = requiredAppVersion;
    level.ravuLevel = ravuLevel;
    return level;
}

// Takes over only the name, laps and kind of level. The id, version, author and times keep the
// defaults of LocalLevel, so the copy isn't tied to the original.
LocalLevel StockLevel::ToNewLocalLevel() const {
    LocalLevel level;
    level.name = name;
    level.laps = laps;
    level.ravuLevel = ravuLevel;
    return level;
}

// Anything other than EASY or MEDIUM gets the hard levels, so a new difficulty would need its own
// branch.
const std::vector<StockLevel>& OfficialLevels::OfDifficulty(OfficialLevelDifficulty difficulty) const {
    return difficulty == OfficialLevelDifficulty::EASY     ? easyLevels
           : difficulty == OfficialLevelDifficulty::MEDIUM ? mediumLevels
                                                           : hardLevels;
}

std::vector<const StockLevel*> StockLevels::GetAll() const {
    std::vector<const StockLevel*> all;
    const auto add = [&](const std::vector<StockLevel>& levels) {
        // Iterates by reference: a copy here would leave pointers to a destroyed loop variable.
        for (const StockLevel& level : levels) all.push_back(&level);
    };
    add(tutorialLevels);
    for (const auto& [generation, levels] : officialLevels) {
        add(levels.easyLevels);
        add(levels.mediumLevels);
        add(levels.hardLevels);
    }
    for (const auto& [season, levels] : seasonLevels) add(levels);
    add(eventLevels);
    return all;
}

const StockLevel* StockLevels::Find(std::string_view id) const {
    for (const StockLevel* level : GetAll()) {
        // If two lists held the same id, the first in GetAll's order would win, with tutorial
        // levels ahead of the rest.
        if (level->id == id) return level;
    }
    return nullptr;
}

int StockLevels::GetTutorialLevelIndex(std::string_view id) const {
    const StockLevel* found = FindBy(tutorialLevels, &StockLevel::id, id);
    // The found pointer leads into the vector itself, so subtracting its start gives the index:
    // the third level gives 2.
    return found ? int(found - tutorialLevels.data()) : -1;
}

bool StockLevels::IsSeasonLevel(std::string_view id) const {
    return std::ranges::any_of(
        seasonLevels, [&](const auto& season) { return FindBy(season.value, &StockLevel::id, id); });
}

// The member pointer picks which of the three lists to search in each generation.
bool StockLevels::IsOfficial(
    std::string_view id, std::vector<StockLevel> OfficialLevels::* difficulty) const {
    return std::ranges::any_of(officialLevels, [&](const auto& generation) {
        return FindBy(generation.value.*difficulty, &StockLevel::id, id);
    });
}

// Two generations with 5 levels in each of their three lists give 30.
int StockLevels::GetOfficialLevelCount() const {
    size_t count = 0;
    for (const auto& [generation, levels] : officialLevels)
        count += levels.easyLevels.size() + levels.mediumLevels.size() + levels.hardLevels.size();
    return int(count);
}

}
