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
    // Of real time, for one update of an object script or for all tile scripts of a step.
    double mostSeconds = 3;
    int32_t mostActions = 300'000;  // at once: running ones, each with its targets, and what variables hold

    // Object scripts.
    int32_t runningActions = 0;  // counted anew in every step
    int64_t heldBytes = 0;       // by variables and arguments; a thousand are an action
    bool IsFull() const { return runningActions + heldBytes / 1000 > mostActions; }

    // Tile scripts. GameScriptRunner.cpp keeps these.
    struct Running {
        RoutineHandle routine;  // of a script or an action
        int64_t work;           // in every step
    };
    std::vector<Running> running;  // those that have ended go when they are many
    int64_t runningWork = 0;       // of all in that list
    int64_t startedWork = 0;       // of late: each step forgets some of it
    bool exhausted = false;        // in this step, so that nothing starts any more
    int32_t nestedScripts = 0;     // those that start one another at this moment
    int64_t frame = -1;            // of the latest start
    int32_t frameStarts = 0;       // in that frame, since the last step
    double frameStart = 0;         // real time of its first one

    mutable int32_t reportedErrors = 0;  // since the last reset
};

}
