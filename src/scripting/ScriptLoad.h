// How much the scripts of one game do at once, and how much they may.
//
// Levels come from strangers. Honest ones stay far below these limits; a script that passes one ends with an
// error, so that none can freeze the game or fill the memory.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/object/Routine.h"

namespace Brastel {

struct ScriptLoad {
    double mostSeconds = 3;         // of real time, for one update of an object script
    int32_t mostActions = 300'000;  // at once: running ones, each with its targets

    // Object scripts; counted anew in every step.
    int32_t runningActions = 0;

    // Tile scripts.
    int32_t startedActions = 0;           // in this step
    std::vector<RoutineHandle> routines;  // of actions; those that have ended go when they are many

    mutable int32_t reportedErrors = 0;  // since the last reset
};

}
