#include "src/shared/level/LocalLevel.h"

#include "engine/base/Random.h"

namespace Brastel {

LocalLevel::LocalLevel() : id(Random::Guid()) {}

LocalLevel LocalLevel::CreateNew() const {
    LocalLevel level;
    level.name = name;
    level.thumbnail = thumbnail;
    level.authorTime = authorTime;
    level.authorLapTimes = authorLapTimes;
    level.silverMedalTime = silverMedalTime;
    level.goldMedalTime = goldMedalTime;
    level.championMedalTime = championMedalTime;
    level.laps = laps;
    level.privateLevel = privateLevel;
    level.ravuLevel = ravuLevel;
    return level;
}

LocalLevel LocalLevel::CreateShareable() const {
    LocalLevel level = CreateUploadable();
    level.creationDate = creationDate;
    level.updateDate = updateDate;
    return level;
}

LocalLevel LocalLevel::CreateUploadable() const {
    LocalLevel level = CreateNew();
    level.id = id;
    level.version = version;
    return level;
}

}
