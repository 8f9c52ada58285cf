// A template that the author made from objects of the level, to place them again.
#pragma once

#include "engine/files/Bytes.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/objects/RavuObjectData.h"

namespace Brastel {

struct RavuUserPrefab {
    RavuUserPrefab();  // with a random id

    int32_t id;
    Bytes thumbnail;                         // PNG
    RecordList<RavuObjectData> objectDatas;  // with ids of their own, the root first
};

}
