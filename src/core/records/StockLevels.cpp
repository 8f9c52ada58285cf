#include "src/core/records/StockLevels.h"

#include "engine/base/Random.h"
#include "src/core/LocalLevel.h"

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

LocalLevel StockLevel::ToNewLocalLevel() const {
    LocalLevel level;
    level.name = name;
    level.laps = laps;
    level.ravuLevel = ravuLevel;
    return level;
}

}
