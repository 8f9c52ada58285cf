// A terrain pattern that the author brought along.
#pragma once

#include <vector>

#include "engine/files/Bytes.h"

namespace Brastel {

struct RavuPattern {
    RavuPattern();  // with a random id

    int32_t id;
    std::vector<Bytes> textureDatas;  // PNG; from a stranger's level, so look at their size before decoding
};

}
