// The queues in which players wait for a race.
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(QueueType, NONE, MAIN, HALLOWEEN, CHRISTMAS, SPACE, COMPETITIVE_1V1, COMPETITIVE_2V2)
UNKNOWN_NAMES_READ_AS_ZERO(QueueType)

std::string GetName(QueueType queue);
bool IsDuel(QueueType queue);  // the rated ones

}
