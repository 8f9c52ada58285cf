// How a cover comes over the whole view, and leaves it.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

// Levels store it by number: new kinds go to the end.
DESCRIBED_ENUM(
    TransitionType, FADE, LINEAR_LEFT, LINEAR_RIGHT, CIRCLE, RECTANGLE, VERTICAL_CURTAIN, HORIZONTAL_CURTAIN)

}
