// The replay of the run that is kept beside each built-in level: what its author has left for others to watch
// and to race against.
#pragma once

#include <memory>

#include "engine/files/Bytes.h"
#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

// The content of a replay file. An InvalidDataError when the run doesn't finish the level.
Bytes RecordAuthorReplay(const std::shared_ptr<LevelData>& level, const Inputs& run);

}
