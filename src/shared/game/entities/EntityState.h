// What a snapshot keeps of one entity. Each kind adds its own fields.
#pragma once

#include "engine/base/Vector.h"

namespace Brastel {

struct EntityState {
    virtual ~EntityState() = default;

    Vector2 pos, scale{1, 1};
    float rotation = 0;         // degrees
    bool hasTransform = false;  // set by who reads a recording: only then the transform is applied
    bool isStaticPos = false, isStaticScale = false, isStaticRotation = false;
};

}
