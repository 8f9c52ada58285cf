// What can be tuned of the rules without touching them.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

struct GameConstants {
    float slingshotAccel = 120;
};
DESCRIBE(GameConstants, slingshotAccel)

}
