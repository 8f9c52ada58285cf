// The player's own levels, as the level library lists them.
#pragma once

#include "engine/data/Describe.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

class LocalFile;

struct LocalLevelList {
    int32_t version = 4;
    RecordList<LocalLevel> localLevels;

    void Save() const;  // a failure is shown to the player
    static LocalFile GetFile();
};
DESCRIBE(LocalLevelList, version, localLevels)

}
