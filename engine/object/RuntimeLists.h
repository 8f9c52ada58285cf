// The lists that the runtime walks in every frame. Only the runtime and its routines include this.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/RoutineState.h"
#include "engine/object/Runtime.h"

namespace Brastel {

struct Runtime::Lists {
    struct Sleeper {
        RoutineHandle routine;
        uint32_t sleep;
    };
    struct Work {
        FramePhase phase;
        std::function<void()> call;
    };

    std::vector<Component*> hooks[3], newHooks[3];  // FixedUpdate, Update, LateUpdate, by order
    std::vector<Ref<Component>> starts;
    std::vector<Sleeper> sleepers[3];     // of the frame, of the fixed step, of the frame's end
    std::vector<Sleeper> spare;           // empty: memory for those whose turn it is
    std::vector<RoutineState*> routines;  // all that run, each at its own index
    std::vector<RoutineHandle> ready;     // what they waited for has ended
    std::deque<Work> work;                // work may add other work while it runs
    std::vector<Object*> deadObjects;
    std::vector<Component*> deadComponents;
};

}
