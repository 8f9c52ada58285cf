/*
 * Converts levels between their stock and local forms, and finds a stock level by its id. The
 * constructor and ToLocalLevel copy the same fields in opposite directions, so a field added to
 * one belongs in the other too, or it gets lost on the way.
 */
#include "src/core/records/StockLevels.h"

#include "engine/base/Random.h"
#include "src/core/LocalLevel.h"
#include "src/core/records/Find.h"

namespace Brastel {

StockLevel::StockLevel() : id(Random::Guid()) {}

StockLevel::StockLevel(const LocalLevel& level)
    : id(level.id),
      version(level.version),
      name(level.name),
      authorTime(level.authorTime),
      authorLapTimes(level.authorLapTimes),
      silverMedalTime(level.silverMedalTime),
      goldMedalTime(level.goldMedalTime),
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
    // The constructor doesn't take this flag over, so it is set here.
    level.stock = true;
    level.authorTime = authorTime;
    level.authorLapTimes = authorLapTimes;
    level.silverMedalTime = silverMedalTime;
    level.goldMedalTime = goldMedalTime;
    level.laps = laps;
    level.group = group;
    level.authorId = authorId;
    level.authorDisplayName = authorDisplayName;
    level.requiredAppVersion = requiredAppVersion;
    level.ravuLevel = ravuLevel;
    return level;
}

// Takes only the name, the laps and the level itself. The id, the author and the times stay those
// of a fresh LocalLevel.
LocalLevel StockLevel::ToNewLocalLevel() const {
    LocalLevel level;
    level.name = name;
    level.laps = laps;
    level.ravuLevel = ravuLevel;
    return level;
}

const StockLevel* StockLevels::Find(std::string_view id) const {
    const StockLevel* found = nullptr;
    auto search = [&](const std::vector<StockLevel>& levels) {
        // The first match wins and later lists are skipped: tutorial, official, season, then event
        // levels.
        if (!found) found = FindBy(levels, &StockLevel::id, id);
    };
    search(tutorialLevels);
    for (const auto& [generation, levels] : officialLevels) {
        search(levels.easyLevels);
        search(levels.mediumLevels);
        search(levels.hardLevels);
    }
    for (const auto& [season, levels] : seasonLevels) search(levels);
    search(eventLevels);
    return found;
}

}
