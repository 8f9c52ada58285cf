// One level of the player's own library. Level and share files carry it as their header.
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/level/LevelTimes.h"

namespace Brastel {

struct LocalLevel : LevelTimes {
    std::string id;
    int version = 1;
    std::string name;
    std::string thumbnail;  // a PNG as Base64 text
    DateTime creationDate = DateTime::Now(), updateDate = DateTime::Now();
    bool stock = false;       // a copy of a level that came with the game
    std::string authorRunId;  // in the level's list of editor runs
    int64_t championMedalTime = 0;
    int laps = 1;
    std::string group;  // of a stock level; names its content folder
    std::string authorId, authorDisplayName;
    std::string requiredAppVersion = "1.0";
    bool privateLevel = false;
    bool ravuLevel = false;  // of objects instead of tiles

    LocalLevel();  // with a new id

    // Never uploaded.
    bool UploadWarning() const { return !stock && version == 1; }

    LocalLevel CreateNew() const;         // to save it as another level
    LocalLevel CreateShareable() const;   // what a share file tells of it
    LocalLevel CreateUploadable() const;  // what the backend gets
};
DESCRIBE(
    LocalLevel, id, version, name, thumbnail, creationDate, updateDate, stock, authorTime, authorLapTimes,
    authorRunId, silverMedalTime, goldMedalTime, championMedalTime, laps, group, authorId, authorDisplayName,
    requiredAppVersion, privateLevel, ravuLevel, UploadWarning)

}
