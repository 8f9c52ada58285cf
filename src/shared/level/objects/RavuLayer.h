// A layer of an object level: objects that are shown, hidden and locked together.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(ObjectSortingLayer, BACKGROUND, FOREGROUND)

struct RavuLayer {
    int32_t id = 0;
    std::string name;     // empty: unnamed
    bool active = false;  // the first active layer takes new objects
    bool hidden = false;
    bool locked = false;  // for the editor's picking
    ObjectSortingLayer sortingLayer = ObjectSortingLayer::BACKGROUND;
    Vector2 parallaxFactor;  // how much of the camera's way the layer follows; (0, 0): none
    bool parallaxFixedSize = false;
    std::vector<int32_t> objectIds;  // those without a parent, in drawing order

    std::string GetName() const;  // for players: one with its id when it is unnamed
};

}
