/*
 * Makes levels and reduced copies of them. The copies build on each other: CreateShareable adds
 * the dates to CreateUploadable, which adds id and version to CreateNew.
 */
#include "src/shared/level/LocalLevel.h"

#include "engine/base/Random.h"

namespace Brastel {

LocalLevel::LocalLevel() : id(Random::Guid()) {}

LocalLevel LocalLevel::CreateNew() const {
    // Starts with a new id and the defaults; fields not copied below, such as the author's, stay
    // so in all three copies.
    LocalLevel level;
    level.name = name;
    level.thumbnail = thumbnail;
    static_cast<LevelTimes&>(level) = *this;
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
