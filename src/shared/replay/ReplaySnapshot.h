// One step of a recorded run. Whoever plays a replay keeps one or two of them and fills them again and again.
#pragma once

#include <optional>

#include "src/shared/game/GameInputState.h"
#include "src/shared/game/GameState.h"

namespace Brastel {

struct ReplaySnapshot {
    double time = 0;
    GameInputState inputState;
    GameState gameState;
    std::optional<Vector2> gravity;  // of the runner, once it has changed; empty in older replays
};

}
