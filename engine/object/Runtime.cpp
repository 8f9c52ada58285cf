/*
 * Drives the program frame by frame: RunFrame moves the clock, runs work queued for the main
 * thread, catches up on fixed steps, then calls hooks, phase work and due routines in a set order,
 * and frees the dead at the end. Components come in through Enlist and wait in side lists until
 * RunHooks merges them, so that a hook can enlist others during a pass. RunRoutines looks at the
 * sleeping routines, and ResumeReady goes on with those whose awaited routine has ended. Hooks,
 * starts and phase work are called through Guarded, so an exception there is logged and the frame
 * goes on.
 */
#include "engine/object/Runtime.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/object/Object.h"
#include "engine/object/RuntimeLists.h"

namespace Brastel {

namespace {

Runtime* current = nullptr;

// Fixed steps that one frame runs at most; what is owed beyond them is dropped. The fastest replay needs
// eight.
constexpr int MAX_FIXED_STEPS = 20;
// Nor does a frame begin another one after this time: one must be able to leave a level that takes too long.
constexpr std::chrono::seconds LONGEST_STEPS{2};

// Indices into hooks, newHooks and Component::listed, in the order of the wanted array in Enlist.
enum { FIXED_UPDATE, UPDATE, LATE_UPDATE };
// Indices into sleepers; Sleep picks its list by the same numbers.
enum { FRAME_SLEEPERS, FIXED_STEP_SLEEPERS, END_OF_FRAME_SLEEPERS };

template <class Call>
void Guarded(const char* where, Call&& call) {
    try {
        call();
    } catch (...) {
        Log::Error(std::string("unhandled exception in ") + where + ": " + Log::CurrentException());
    }
}

}

void Clock::SetTimeScale(float scale) {
    timeScale = scale;
    // Slow motion shortens the step: at scale 0.5 it is half as long, so as many steps run per
    // real second as before. Above 1 it stays at FIXED_STEP and more steps run. A scale of 0 or
    // less keeps the old length, as RunFrame runs no steps then. The floor keeps the length above
    // zero, since RunFrame divides by it.
    if (scale > 0) fixedDeltaTime = std::max(std::min(scale * FIXED_STEP, FIXED_STEP), 1e-6f);
}

Scene::Scene(std::string name) : name(std::move(name)), root(new Object("root")) {
    root->scene = this;
    root->activeInTree = true;
}

Scene::~Scene() { root->Destroy(); }

Object* Scene::Add(std::string objectName) { return Object::Make(*root, std::move(objectName)); }

Runtime::Runtime() : lists(std::make_unique<Lists>()) {
    if (current) Log::Error("a second runtime was created while the first one exists");
    current = this;
}

// Routines that end in here still ask for Runtime::Current(), so current is cleared last. Services
// go in reverse order of their making.
Runtime::~Runtime() {
    while (!scenes.empty()) RemoveScene(*scenes.back());
    FreeDead();
    // Routines end with their owners; what waited for them goes with the lists.
    lists->ready.clear();
    while (!services.empty()) services.pop_back();
    current = nullptr;
}

Runtime& Runtime::Current() { return *current; }
bool Runtime::Exists() { return current != nullptr; }

Scene& Runtime::AddScene(std::string name) {
    scenes.push_back(std::make_unique<Scene>(std::move(name)));
    return *scenes.back();
}

void Runtime::RemoveScene(Scene& scene) {
    auto found = std::ranges::find(scenes, &scene, [](const auto& s) { return s.get(); });
    if (found == scenes.end()) return;
    // Leaves the list before it is destroyed, which happens on return, so Scenes() doesn't show a
    // scene that is half gone.
    std::unique_ptr<Scene> removed = std::move(*found);
    scenes.erase(found);
}

void Runtime::AddPhaseWork(FramePhase phase, std::function<void()> work) {
    lists->work.push_back({phase, std::move(work)});
}

void Runtime::RunPhaseWork(FramePhase phase) {
    for (size_t n = 0; n < lists->work.size(); ++n) {
        if (lists->work[n].phase == phase) Guarded("the frame", lists->work[n].call);
    }
}

void Runtime::Enlist(Component& component) {
    const ComponentType& type = *component.type;
    const bool wanted[3] = {type.fixedUpdate, type.update, type.lateUpdate};
    for (int list = 0; list < 3; ++list) {
        // A component that was switched off and on again between two passes may still be in the
        // list; the flag keeps it from being called twice.
        if (!wanted[list] || component.listed[list]) continue;
        component.listed[list] = true;
        lists->newHooks[list].push_back(&component);
    }
    if (!component.started) lists->starts.push_back(&component);
}

void Runtime::RunStarts() {
    // OnStart may enlist more components; the size is read anew each time, so they start in this
    // same pass.
    for (size_t n = 0; n < lists->starts.size(); ++n) {
        Component* component = lists->starts[n].Get();
        // One that isn't running is dropped here and comes back with its next Enlist; one that is
        // listed twice starts once.
        if (!component || component->started || !component->running) continue;
        // Set before the call, so that an OnStart that throws isn't called again.
        component->started = true;
        Guarded("OnStart", [&] { component->OnStart(); });
    }
    lists->starts.clear();
}

void Runtime::RunHooks(int list) {
    auto& hooks = lists->hooks[list];
    auto& added = lists->newHooks[list];
    if (!added.empty()) {
        // Sort and merge are both stable: orders 0, 0, 5 joined by 5, 0 become 0, 0, 0, 5, 5, with
        // newcomers behind older components of equal order.
        std::ranges::stable_sort(added, {}, [](Component* c) { return c->type->order; });
        size_t middle = hooks.size();
        hooks.insert(hooks.end(), added.begin(), added.end());
        added.clear();
        std::inplace_merge(
            hooks.begin(), hooks.begin() + static_cast<std::ptrdiff_t>(middle), hooks.end(),
            [](Component* a, Component* b) { return a->type->order < b->type->order; });
    }
    bool left = false;
    for (Component* component : hooks) {
        if (!component->running) {
            left = true;
            continue;
        }
        Guarded("a frame hook", [&] {
            if (list == FIXED_UPDATE) component->FixedUpdate();
            if (list == UPDATE) component->Update();
            if (list == LATE_UPDATE) component->LateUpdate();
        });
    }
    if (!left) return;
    // Asks for running again, as a later hook may have switched a component back on; it then keeps
    // its place.
    std::erase_if(hooks, [list](Component* component) {
        if (component->running) return false;
        component->listed[list] = false;
        return true;
    });
}

void Runtime::ResumeReady() {
    for (size_t n = 0; n < lists->ready.size(); ++n) {
        // Taken out first: it may run fixed steps, which come by here as well.
        const RoutineHandle routine = std::exchange(lists->ready[n], {});
        if (!routine.HasEnded()) routine.state->Resume();
    }
    lists->ready.clear();
}

bool Runtime::IsDue(RoutineState& routine) const {
    switch (routine.kind) {
        case WaitKind::SECONDS:
            return clock.time >= routine.wakeTime;
        case WaitKind::REAL_SECONDS:
            return clock.realTime >= routine.wakeTime;
        case WaitKind::CONDITION:
            try {
                return routine.condition();
            } catch (...) {
                Log::Error("unhandled exception in a condition: " + Log::CurrentException());
                // A condition that throws ends its routine; RunRoutines then finds the entry stale
                // and drops it.
                RoutineHandle(&routine).Stop();
                return false;
            }
        // The other waits are due as soon as their list has its turn.
        default:
            return true;
    }
}

void Runtime::RunRoutines(int list) {
    ResumeReady();
    auto& sleepers = lists->sleepers[list];
    if (sleepers.empty()) return;
    // Those that sleep on keep their place before the ones that lie down now. A routine may run fixed steps
    // itself, so each pass has a list of its own, and only its memory is used again.
    std::vector<Lists::Sleeper> turn = std::move(lists->spare);
    // Routines that go to sleep from now on land in the emptied list, so one that awaits NextFrame
    // in a loop runs once per pass.
    turn.swap(sleepers);
    size_t kept = 0;
    for (size_t n = 0; n < turn.size(); ++n) {
        RoutineState* state = turn[n].routine.state;
        auto isStale = [&] { return !state->coroutine || state->sleep != turn[n].sleep; };
        if (isStale()) continue;
        bool due = IsDue(*state);
        if (isStale()) continue;  // its condition stopped it
        if (due) {
            state->Resume();
            // What waited for this routine goes on right after it, before the next sleeper.
            ResumeReady();
        } else {
            // Closes the gaps: of A, B, C with only B due, A and C stay, and B comes after them if
            // it sleeps in this list again.
            if (kept != n) turn[kept] = std::move(turn[n]);
            ++kept;
        }
    }
    turn.resize(kept);
    for (Lists::Sleeper& sleeper : sleepers) turn.push_back(std::move(sleeper));
    sleepers.clear();
    sleepers.swap(turn);
    lists->spare = std::move(turn);
}

void Runtime::RunFixedStep() {
    RunStarts();
    RunHooks(FIXED_UPDATE);
    RunRoutines(FIXED_STEP_SLEEPERS);
}

void Runtime::RunFrame(double seconds) {
    seconds = std::max(seconds, 0.0);
    clock.realTime += seconds;
    clock.unscaledDeltaTime = static_cast<float>(seconds);
    clock.deltaTime = clock.timeScale > 0 ? static_cast<float>(seconds * clock.timeScale) : 0;
    clock.time += clock.deltaTime;
    ++clock.frame;

    for (const auto& work : mainThread->Take()) Guarded("work for the main thread", work);
    RunPhaseWork(FramePhase::CALLBACKS);
    RunPhaseWork(FramePhase::INPUT);

    fixedTimeLeft += clock.deltaTime;
    const auto start = std::chrono::steady_clock::now();
    // With steps of 0.02 s and nothing left over, a frame of 0.05 s runs two steps and leaves 0.01
    // s for the next frame. The scale is read each time round, so a step that pauses the game ends
    // the loop.
    for (int steps = 0; clock.timeScale > 0 && fixedTimeLeft >= clock.fixedDeltaTime; ++steps) {
        const bool isLate = steps > 0 && std::chrono::steady_clock::now() - start > LONGEST_STEPS;
        if (steps == MAX_FIXED_STEPS || isLate) {
            // Time still owed would make the next frame slower yet. The time limit never cuts the
            // first step, so a slow game still moves on.
            fixedTimeLeft = 0;
            break;
        }
        fixedTimeLeft -= clock.fixedDeltaTime;
        RunFixedStep();
        RunPhaseWork(FramePhase::FIXED_STEPS);
    }

    // How far time has gone into the next step: 0.01 s of 0.02 s gives 0.5. A pause within the
    // loop can leave more than one step owed, hence the cap.
    clock.stepFraction = static_cast<float>(std::min(fixedTimeLeft / clock.fixedDeltaTime, 1.0));

    RunPhaseWork(FramePhase::POINTERS);
    RunStarts();
    RunHooks(UPDATE);
    RunPhaseWork(FramePhase::UPDATE);
    RunRoutines(FRAME_SLEEPERS);
    RunPhaseWork(FramePhase::ROUTINES);
    RunHooks(LATE_UPDATE);
    RunPhaseWork(FramePhase::LATE_UPDATE);
    RunPhaseWork(FramePhase::LAYOUT);
    RunPhaseWork(FramePhase::DRAW);
    RunRoutines(END_OF_FRAME_SLEEPERS);
    RunPhaseWork(FramePhase::END_OF_FRAME);
    RunPhaseWork(FramePhase::PRESENT);
    FreeDead();
}

void Runtime::Bury(Object& object) { lists->deadObjects.push_back(&object); }
void Runtime::Bury(Component& component) { lists->deadComponents.push_back(&component); }

void Runtime::FreeDead() {
    if (lists->deadObjects.empty() && lists->deadComponents.empty()) return;
    // These lists hold plain pointers, so the dead must leave them while their memory can still be
    // read.
    for (int list = 0; list < 3; ++list) {
        auto isDead = [](Component* component) { return !component->IsAlive(); };
        std::erase_if(lists->hooks[list], isDead);
        std::erase_if(lists->newHooks[list], isDead);
    }
    // Components go before objects, because each is freed through the list of its object, which
    // must still exist.
    for (Component* component : lists->deadComponents) {
        std::erase_if(component->object->components, [&](const auto& c) { return c.get() == component; });
    }
    lists->deadComponents.clear();
    std::vector<Object*> objects;
    // Taken out first, so that objects buried during these deletions wait in the fresh list for
    // the next call.
    objects.swap(lists->deadObjects);
    for (Object* object : objects) delete object;
}

}
