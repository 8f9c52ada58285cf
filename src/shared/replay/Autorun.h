// Input for one level written down in advance, to test it and to make runs of bots.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/game/GameInputState.h"

namespace Brastel {

struct AutorunStep {
    int32_t frames = 1;  // fixed steps for which the input holds
    GameInputState inputState;
};
DESCRIBE(AutorunStep, frames, inputState)

struct Autorun {
    std::string id = Random::Guid();
    std::string levelId;
    int32_t levelVersion = 0;
    std::string name = "Autorun";
    DateTime date = DateTime::Now();
    std::vector<AutorunStep> steps;
};
DESCRIBE(Autorun, id, levelId, levelVersion, name, date, steps)

}
