// The replay of the run that is kept beside each built-in level: what its author has left for others to watch
// and to race against.
#pragma once

#include <memory>

#include "engine/files/Bytes.h"
#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

struct AuthorReplay {
    Bytes file;  // the content of a replay file
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
};
// An InvalidDataError when the run doesn't finish the level.
AuthorReplay RecordAuthorReplay(const std::shared_ptr<LevelData>& level, const Inputs& run);

}
