// The medals that were won on this device.
#pragma once

#include <string>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/levels/LevelProgress.h"

namespace Brastel {

class LocalFile;

struct LocalProgress {
    // By level id, then by level version.
    using Levels = OrderedMap<std::string, OrderedMap<int32_t, LocalLevelProgress>>;

    int32_t version = 4;
    Levels localLevelProgresses;    // from version 3; the session moves them to the pending ones
    Levels pendingLevelProgresses;  // not yet confirmed by the backend
    // Runs that were still to be sent when the program was left: their ids, ordered as the medals are.
    OrderedMap<std::string, OrderedMap<int32_t, std::string>> unsentRuns;

    void Save() const;  // a failure is shown to the player
    static LocalFile GetFile();
};
DESCRIBE(LocalProgress, version, localLevelProgresses, pendingLevelProgresses, unsentRuns)

}
