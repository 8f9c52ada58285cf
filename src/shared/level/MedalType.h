// The medals for a time on a level. A higher value is a better medal.
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(MedalType, NONE, BRONZE, SILVER, GOLD, AUTHOR, CHAMPION)

std::string GetSprite(MedalType medal);

}
