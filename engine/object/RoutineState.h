// What the scheduler knows of one running routine. Only the runtime includes this.
#pragma once

#include <coroutine>
#include <functional>
#include <vector>

#include "engine/object/Routine.h"

namespace Brastel {

struct RoutineState {
    int references = 0;
    std::coroutine_handle<Routine::promise_type> coroutine;  // empty once it has ended
    Ref<Component> owner;
    RoutineHandle inner;  // a routine awaited in place: it ends with this one
    std::vector<RoutineHandle> waiters;
    std::function<bool()> condition;
    double wakeTime = 0;
    WaitKind kind{};
    bool resuming = false, stopped = false;
    size_t index = 0;    // among all running routines
    uint32_t sleep = 0;  // counts the sleeps, so that an old list entry wakes no other routine

    static RoutineState& Of(const RoutineHandle& handle) { return *handle.state; }
    static RoutineHandle Start(Component& owner, Routine routine);
    void Resume();
    void Stop();
    void End();  // frees the frame and hands the waiters on
};

}
