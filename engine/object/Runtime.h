// Everything that runs: the scenes, the clock, the routines and the order of a frame.
//
// The program has one; a test makes its own and drives it frame by frame with RunFrame.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/object/Clock.h"
#include "engine/object/MainThreadQueue.h"
#include "engine/object/Ref.h"
#include "engine/object/Routine.h"
#include "engine/object/Scene.h"

namespace Brastel {

class Component;

// The parts of a frame at which the rooms of the engine do their work, in this order.
enum class FramePhase {
    CALLBACKS,  // sockets, requests, tasks: in order of arrival
    INPUT,      // before the fixed steps: gathers what the platform reports
    FIXED_STEPS,
    POINTERS,  // pointer events to the interface
    UPDATE,
    ROUTINES,
    LATE_UPDATE,
    LAYOUT,
    DRAW,
    END_OF_FRAME,
    PRESENT,
    COUNT
};

class Runtime {
public:
    Runtime();
    ~Runtime();
    Runtime(const Runtime&) = delete;

    // The one that exists; a second one can be made only after the first is gone.
    static Runtime& Current();
    static bool Exists();

    // One frame, `seconds` of real time after the last.
    void RunFrame(double seconds);
    // One fixed step outside a frame, for tests: fixed hooks, then the routines that wait for it.
    void RunFixedStep();

    Scene& AddScene(std::string name);
    void RemoveScene(Scene& scene);  // destroys everything in it
    std::span<const std::unique_ptr<Scene>> Scenes() const { return scenes; }

    // Calls `work` in every frame at that phase, after the engine's own, until the owner is gone.
    void AddPhaseWork(FramePhase phase, std::function<void()> work);

    // From any thread: runs `work` on the main thread in the next frame's CALLBACKS phase.
    void RunOnMainThread(std::function<void()> work) { mainThread->Add(std::move(work)); }
    // The same for threads that may outlive this runtime.
    const std::shared_ptr<MainThreadQueue>& MainThread() const { return mainThread; }

    // The one T of this runtime: made when it is first asked for, destroyed after the scenes.
    template <class T>
    T& Service() {
        static const char KEY = 0;
        for (const auto& [key, service] : services) {
            if (key == &KEY) return *static_cast<T*>(service.get());
        }
        auto made = std::make_shared<T>();
        services.emplace_back(&KEY, made);
        return *made;
    }

    Clock clock;

private:
    friend class Component;
    friend class Object;
    friend class Scene;
    friend struct RoutineState;
    friend void Sleep(RoutineState&, WaitKind, double, std::function<bool()>);
    friend void SleepUntilEnd(RoutineState&, RoutineState&);
    struct Lists;

    void Enlist(Component& component);
    void RunHooks(int list);
    void RunStarts();
    void RunPhaseWork(FramePhase phase);
    void RunRoutines(int list);
    bool IsDue(RoutineState& routine) const;
    void ResumeReady();
    // The dead keep their memory until the end of the frame, as code of theirs may still be running.
    void Bury(Object& object);
    void Bury(Component& component);
    void FreeDead();

    std::vector<std::unique_ptr<Scene>> scenes;
    std::unique_ptr<Lists> lists;
    std::shared_ptr<MainThreadQueue> mainThread = std::make_shared<MainThreadQueue>();
    std::vector<std::pair<const void*, std::shared_ptr<void>>> services;
    double fixedTimeLeft = 0;
};

inline Clock& GetClock() { return Runtime::Current().clock; }

}
