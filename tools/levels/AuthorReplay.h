// What the author of each built-in level has left, from the run that is kept beside it: a replay for others
// to watch, and the same as a recorded run, which takes part in races.
#pragma once

#include <memory>

#include "engine/files/Bytes.h"
#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

struct AuthorRun {
    Bytes replay;       // the content of a replay file
    Bytes recordedRun;  // the stream of a bot's run
};
// An InvalidDataError when the run doesn't finish the level.
AuthorRun RecordAuthorRun(const std::shared_ptr<LevelData>& level, const Inputs& run);

}
