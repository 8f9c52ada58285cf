/*
 * Carries a routine from its start to its end: a RoutineState holds the coroutine frame, and
 * handles, waiters and sleeper entries keep that state alive by counting references. Start runs
 * the coroutine at once up to its first wait. A wait puts an entry in a list that the Runtime goes
 * through, or joins the waiters of another routine. End, reached from Resume or Stop, destroys the
 * frame and passes the waiters to the ready list. The lists come from Runtime::Current(), so a
 * runtime must exist.
 */
#include "engine/object/Routine.h"

#include <array>

#include "engine/base/Log.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/object/RoutineState.h"
#include "engine/object/Runtime.h"
#include "engine/object/RuntimeLists.h"

namespace Brastel {

// --- Memory of coroutine frames: lists of free blocks by size ---------------------------------------------

namespace {
constexpr size_t STEP = 64, SIZES = 32;
struct FreeBlock {
    FreeBlock* next;
};
std::array<FreeBlock*, SIZES> freeBlocks{};
}

void* Routine::promise_type::operator new(size_t size) {
    // Rounds up to whole steps: 100 bytes give index 2, a block of 128. The largest pooled block
    // has 31 * 64 = 1984 bytes; bigger frames go to the heap.
    size_t index = (size + STEP - 1) / STEP;
    if (index >= SIZES) return ::operator new(size);
    if (FreeBlock* block = freeBlocks[index]) {
        freeBlocks[index] = block->next;
        return block;
    }
    return ::operator new(index * STEP);
}

void Routine::promise_type::operator delete(void* memory, size_t size) {
    size_t index = (size + STEP - 1) / STEP;
    if (index >= SIZES) return ::operator delete(memory);
    // The size is the one that operator new was given, so the block returns to the list it fits.
    // The link is written into the freed memory itself.
    freeBlocks[index] = new (memory) FreeBlock{freeBlocks[index]};
}

void Routine::promise_type::unhandled_exception() {
    Log::Error("unhandled exception in a routine: " + Log::CurrentException());
}

// --- Handles ----------------------------------------------------------------------------------------------

RoutineHandle::RoutineHandle(RoutineState* state) : state(state) {
    if (state) ++state->references;
}
RoutineHandle::RoutineHandle(const RoutineHandle& other) : RoutineHandle(other.state) {}
RoutineHandle::~RoutineHandle() {
    if (state && --state->references == 0) delete state;
}
bool RoutineHandle::HasEnded() const { return !state || !state->coroutine; }
bool RoutineHandle::WasStopped() const { return state && state->stopped; }
void RoutineHandle::Stop() const {
    // The copy keeps the state alive, since ending the routine may destroy the handle that this
    // was called on.
    RoutineHandle keep = *this;
    if (keep.state) keep.state->Stop();
}

// --- Running ----------------------------------------------------------------------------------------------

RoutineHandle RoutineState::Start(Component& owner, Routine routine) {
    RoutineHandle handle(new RoutineState);
    RoutineState& state = *handle.state;
    if (!owner.IsAlive() || !owner.object->IsActiveInTree()) {
        Log::Warning("a routine of " + owner.Type().name + " was started on an inactive object");
        state.stopped = true;
        return handle;
    }
    // From here on the state owns the frame; on the early return above, the argument's destructor
    // destroys it unstarted.
    state.coroutine = std::exchange(routine.coroutine, nullptr);
    state.coroutine.promise().state = &state;
    state.owner = &owner;
    ++owner.routineCount;
    auto& routines = Runtime::Current().lists->routines;
    state.index = routines.size();
    routines.push_back(&state);
    state.Resume();
    return handle;
}

void RoutineState::Resume() {
    RoutineHandle keep(this);
    resuming = true;
    coroutine.resume();
    resuming = false;
    // A frame must not be destroyed while it runs, so a Stop from within takes effect only here.
    if (stopped || coroutine.done()) End();
}

void RoutineState::Stop() {
    if (!coroutine || stopped) return;
    stopped = true;
    RoutineHandle innerKeep = inner;
    innerKeep.Stop();
    if (!resuming) End();  // else it runs on to its next wait
}

void RoutineState::End() {
    if (Component* component = owner.Get()) --component->routineCount;
    // Emptied before the frame goes, so that a destructor in the frame that calls Stop finds the
    // routine ended.
    auto frame = std::exchange(coroutine, nullptr);
    ++sleep;
    auto& routines = Runtime::Current().lists->routines;
    // The last routine fills the gap and takes over its index, so removal needs no search.
    routines[index] = routines.back();
    routines[index]->index = index;
    routines.pop_back();
    auto& ready = Runtime::Current().lists->ready;
    for (RoutineHandle& waiter : waiters) ready.push_back(std::move(waiter));
    waiters.clear();
    condition = nullptr;
    inner = {};
    frame.destroy();
}

void Sleep(RoutineState& state, WaitKind kind, double seconds, std::function<bool()> condition) {
    Runtime& runtime = Runtime::Current();
    state.kind = kind;
    state.condition = std::move(condition);
    state.wakeTime = seconds + (kind == WaitKind::SECONDS ? runtime.clock.time : runtime.clock.realTime);
    auto& sleepers = runtime.lists->sleepers
                         [kind == WaitKind::NEXT_FIXED_STEP ? 1
                          : kind == WaitKind::END_OF_FRAME  ? 2
                                                            : 0];
    sleepers.push_back({RoutineHandle(&state), ++state.sleep});
}

void RoutineWait::await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) const {
    RoutineState& waiter = *coroutine.promise().state;
    waiter.kind = WaitKind::ROUTINE;
    ++waiter.sleep;
    awaited.state->waiters.push_back(RoutineHandle(&waiter));
}

bool InnerRoutineWait::await_suspend(std::coroutine_handle<Routine::promise_type> coroutine) {
    RoutineState& outer = *coroutine.promise().state;
    Component* owner = outer.owner.Get();
    if (!owner || outer.stopped) return true;  // its scheduler ends it now
    started = RoutineState::Start(*owner, std::move(inner));
    // It ended without a wait, so the outer routine goes on at once, unless it was stopped
    // meanwhile: then it stays suspended and Resume ends it.
    if (started.HasEnded() && !outer.stopped) return false;
    outer.inner = started;
    outer.kind = WaitKind::ROUTINE;
    ++outer.sleep;
    if (!started.HasEnded()) started.state->waiters.push_back(RoutineHandle(&outer));
    return true;
}

RoutineHandle Component::Run(Routine routine) { return RoutineState::Start(*this, std::move(routine)); }

// Must come before the component's Forget: routines are matched through their Ref to the owner,
// which gives null afterwards.
void Component::StopRoutines() {
    if (routineCount == 0) return;
    // From the last: a routine that ends leaves its place to one that was looked at already.
    auto& routines = Runtime::Current().lists->routines;
    for (size_t n = routines.size(); n-- > 0;) {
        // One Stop may end inner routines too and leave the list shorter than n.
        if (n < routines.size() && routines[n]->owner == this) RoutineHandle(routines[n]).Stop();
    }
}

}
