// Work that goes on over several frames, written as one function.
//
//     Routine ToastController::ShowQueue() {
//         while (!queue.empty()) {
//             label->SetText(queue.front().text);
//             co_await RealSeconds(3);
//             queue.pop_front();
//         }
//     }
//     RoutineHandle showing = Run(ShowQueue());
//
// A routine is run by a component (Component::Run). It may stop or destroy its own owner: it then runs on to
// its next wait and is never resumed. A lambda, a list in braces or a choice by ?: needs a
// name before you await with it, if it holds something with a destructor: else gcc 12 destroys that twice.
#pragma once

#include <coroutine>
#include <functional>
#include <utility>

#include "engine/object/Ref.h"

namespace Brastel {

class Component;
struct RoutineState;

enum class RoutineEnd { ENDED, STOPPED };

// What starting a routine gives. Copies share the routine; an empty handle counts as ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(RoutineState* state);
    RoutineHandle(const RoutineHandle& other);
    RoutineHandle(RoutineHandle&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    RoutineHandle& operator=(RoutineHandle other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~RoutineHandle();

    bool HasEnded() const;  // ran to its end, or was stopped
    bool WasStopped() const;
    void Stop() const;
    bool operator==(const RoutineHandle&) const = default;

    // co_await handle: goes on at once when it has ended, else in the step in which it ends or is stopped.
    auto operator co_await() const;

private:
    friend struct RoutineState;
    friend struct RoutineWait;
    friend struct InnerRoutineWait;
    friend class Runtime;
    RoutineState* state = nullptr;
};

// The unstarted routine that a coroutine function returns. `co_await Other()` inside a routine runs the other
// one for the same owner, waits for it, and stops it when the outer one is stopped.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        RoutineState* state = nullptr;

        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();  // logged; ends only this routine

        // Frames come from a pool, so that a routine started in every step allocates nothing after a while.
        static void* operator new(size_t size);
        static void operator delete(void* memory, size_t size);
    };

    Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(coroutine, other.coroutine);
        return *this;
    }
    ~Routine() {
        if (coroutine) coroutine.destroy();
    }

    auto operator co_await() &&;

private:
    friend struct RoutineState;
    friend class Component;
    explicit Routine(std::coroutine_handle<promise_type> coroutine) : coroutine(coroutine) {}

    std::coroutine_handle<promise_type> coroutine;
};

// What a sleeping routine waits for.
enum class WaitKind { NEXT_FRAME, END_OF_FRAME, NEXT_FIXED_STEP, SECONDS, REAL_SECONDS, CONDITION, ROUTINE };

// Puts the routine to sleep; its scheduler wakes it.
void Sleep(RoutineState& state, WaitKind kind, double seconds, std::function<bool()> condition);
void SleepUntilEnd(RoutineState& waiter, RoutineState& awaited);

template <WaitKind KIND>
struct TimeWait {
    double seconds = 0;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) const {
        Sleep(*coroutine.promise().state, KIND, seconds, nullptr);
    }
    void await_resume() const noexcept {}
};

// Until routines go on next: in this very frame for who waits in its steps, pointer events or updates.
inline auto NextFrame() { return TimeWait<WaitKind::NEXT_FRAME>{}; }
inline auto EndOfFrame() { return TimeWait<WaitKind::END_OF_FRAME>{}; }        // the interface is drawn
inline auto NextFixedStep() { return TimeWait<WaitKind::NEXT_FIXED_STEP>{}; }  // after the game's own step
inline auto Seconds(double seconds) { return TimeWait<WaitKind::SECONDS>{seconds}; }  // of scaled time
inline auto RealSeconds(double seconds) { return TimeWait<WaitKind::REAL_SECONDS>{seconds}; }

// Tested once a frame, as routines go on; they go on in the frame in which it holds.
struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) {
        Sleep(*coroutine.promise().state, WaitKind::CONDITION, 0, std::move(condition));
    }
    void await_resume() const noexcept {}

private:
    std::function<bool()> condition;
};

struct RoutineWait {
    RoutineHandle awaited;
    bool await_ready() const { return awaited.HasEnded(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) const;
    RoutineEnd await_resume() const { return awaited.WasStopped() ? RoutineEnd::STOPPED : RoutineEnd::ENDED; }
};
inline auto RoutineHandle::operator co_await() const { return RoutineWait{*this}; }

struct InnerRoutineWait {
    Routine inner;
    RoutineHandle started;
    bool await_ready() const noexcept { return false; }
    bool await_suspend(std::coroutine_handle<Routine::promise_type> coroutine);
    RoutineEnd await_resume() const { return started.WasStopped() ? RoutineEnd::STOPPED : RoutineEnd::ENDED; }
};
inline auto Routine::operator co_await() && { return InnerRoutineWait{std::move(*this), {}}; }

}
