/*
 * Converts ranked levels to and from local levels, and counts a player's results against the
 * catalogue. Both counts share one helper, which walks the catalogue and looks up each level by
 * id, then by version; the two callers differ only in the test that they pass for the time found.
 */
#include "src/shared/records/levels/Ranked.h"

#include <functional>

#include "engine/data/JsonBinding.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

COMPILE_JSON(UserRanked)
COMPILE_JSON(RankedLevels)

namespace {

// Counts the catalogue's levels for which the player has a result that fits.
int CountResults(
    const UserRanked& ranked, const RankedLevels* catalogue,
    const std::function<bool(const RankedLevel&, int64_t time)>& fits) {
    int count = 0;
    if (!catalogue) return count;
    for (const RankedLevelPack& pack : catalogue->packs) {
        for (const RankedLevel& level : pack.levels) {
            const auto* versions = ranked.levels.Find(level.id);
            // A level listed at version 3 ignores a result on version 2. A player without results
            // for the id gives null here too.
            const UserRankedLevel* result = versions ? versions->Find(level.version) : nullptr;
            if (result && fits(level, result->time)) ++count;
        }
    }
    return count;
}

}

// Dates are kept as texts that ToLocalLevel parses back. packUpdateDateStr isn't filled and stays
// empty.
RankedLevel::RankedLevel(const LocalLevel& level)
    : LevelTimes(level),
      id(level.id),
      version(level.version),
      name(level.name),
      creationDateStr(level.creationDate.Date().ToRoundTripText()),
      updateDateStr(level.updateDate.Date().ToRoundTripText()),
      championMedalTime(level.championMedalTime),
      laps(level.laps),
      authorId(level.authorId),
      authorDisplayName(level.authorDisplayName),
      ravuLevel(level.ravuLevel) {}

LocalLevel RankedLevel::ToLocalLevel() const {
    LocalLevel level;
    level.id = id;
    level.version = version;
    level.name = name;
    level.creationDate = DateTime::Parse(creationDateStr);
    level.updateDate = DateTime::Parse(updateDateStr);
    // Copies the whole LevelTimes base at once. championMedalTime is declared outside that base,
    // so it needs its own line.
    static_cast<LevelTimes&>(level) = *this;
    level.championMedalTime = championMedalTime;
    level.laps = laps;
    level.authorId = authorId;
    level.authorDisplayName = authorDisplayName;
    level.ravuLevel = ravuLevel;
    return level;
}

MedalType RankedLevel::GetMedalType(int64_t time) const { return FindMedal(time, championMedalTime); }

int UserRanked::GetChampionMedalCount(const RankedLevels* catalogue) const {
    return CountResults(*this, catalogue, [](const RankedLevel& level, int64_t time) {
        return level.GetMedalType(time) == MedalType::CHAMPION;
    });
}

int UserRanked::GetLevelsPlayed(const RankedLevels* catalogue) const {
    // A stored time of 0 doesn't count as played, while 1 does.
    return CountResults(*this, catalogue, [](const RankedLevel&, int64_t time) { return time >= 1; });
}

}
