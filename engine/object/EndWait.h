// Waits in a routine for something that ends by itself: a task, a web request.
//
//     HttpCall download({.url = url});
//     if (!co_await Ended(download, 15)) return ShowTimeout();
#pragma once

#include <limits>

#include "engine/object/Clock.h"
#include "engine/object/Routine.h"
#include "engine/object/Runtime.h"

namespace Brastel {

template <class T>
struct EndWait {
    const T* awaited;
    double seconds;

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) const {
        Sleep(
            *coroutine.promise().state, WaitKind::CONDITION, 0,
            [awaited = awaited, start = GetClock().realTime, seconds = seconds] {
                return awaited->HasEnded() || GetClock().realTime - start > seconds;
            });
    }
    // False when the time ran out first. That cancels nothing.
    bool await_resume() const { return awaited->HasEnded(); }
};

// `awaited` outlives the wait: name it before. Looked at once a frame, first in the next one.
template <class T>
EndWait<T> Ended(const T& awaited, double realSeconds = std::numeric_limits<double>::infinity()) {
    return {&awaited, realSeconds};
}
template <class T>
void Ended(const T&& awaited, double realSeconds = 0) = delete;

}
