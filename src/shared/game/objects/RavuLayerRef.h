// The running game's handle of one layer of an object level. Owned and kept like RavuObjectRef.
#pragma once

#include <memory>

#include "engine/object/Ref.h"
#include "src/shared/level/objects/RavuLayer.h"

namespace Brastel {

class Object;
class GameParallax;

struct RavuLayerRef {
    int32_t id = 0;
    Ref<Object> transform;
    std::shared_ptr<RavuLayer> layer;  // the level's own record
    Ref<GameParallax> parallax;        // only while the layer has a parallax factor
};

}
