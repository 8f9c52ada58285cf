// What a share file carries from one device to another.
#pragma once

#include <memory>

#include "engine/files/Bytes.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

struct LevelData;

struct LevelShareData {
    LocalLevel localLevel;
    std::shared_ptr<LevelData> levelData;
    Bytes authorReplay;  // the file of the author's run; empty: none
};

}
