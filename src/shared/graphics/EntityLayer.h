// Where in the picture of a tile level an entity is drawn.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(EntityLayer, UNDER, BACKGROUND, OBJECTS, FOREGROUND)

}
