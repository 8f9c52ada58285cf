// Routines that sleep until the owner of this list wakes them, rather than the runtime.
//
//     co_await sleepers.NextTurn();  // in a routine
//     ...
//     sleepers.BeginTurn();
//     DoWork();  // whoever lies down meanwhile sleeps through this turn
//     sleepers.EndTurn();
//
// Such a routine waits for another one with EndOf: it then goes on in the same turn.
#pragma once

#include <optional>
#include <vector>

#include "engine/object/Routine.h"

namespace Brastel {

class Sleepers {
public:
    struct Wait {
        Sleepers& sleepers;
        const RoutineHandle* awaited;
        bool await_ready() const { return awaited && awaited->HasEnded(); }
        void await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) const {
            sleepers.Add(*coroutine.promise().state, awaited);
        }
        void await_resume() const noexcept {}
    };
    Wait NextTurn() { return {*this, nullptr}; }
    Wait EndOf(const RoutineHandle& awaited) { return {*this, &awaited}; }  // name it before
    void EndOf(const RoutineHandle&& awaited) = delete;

    void BeginTurn();  // nothing happens when it has begun already
    void EndTurn();    // wakes them in the order in which they lay down
    void Clear();      // their owners have stopped all of them

private:
    struct Sleeper {
        RoutineHandle routine;
        uint32_t sleep;
        const RoutineHandle* awaited;  // lives in the routine
    };
    void Add(RoutineState& routine, const RoutineHandle* awaited);

    std::vector<Sleeper> sleepers;
    std::optional<size_t> due;  // how many of them this turn wakes
    std::vector<Sleeper> turn;  // empty between the turns: memory
};

}
