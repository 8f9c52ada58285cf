/*
 * Drives routines on one Worker through Runtime::RunFrame and checks when they start, resume, end
 * and are stopped. The routines write words into the shared string said, and the order of those
 * words is what most expectations compare. A test runs a routine, lets frames of a chosen length
 * pass, then takes what was said; TakeSaid empties the string, so the next expectation sees new
 * words alone.
 */
#include "engine/object/Routine.h"

#include <gtest/gtest.h>

#include "engine/object/Object.h"
#include "engine/object/Runtime.h"

namespace Brastel {

struct Worker : Component {};

class RoutineTest : public testing::Test {
protected:
    // scene must be declared before worker, and runtime before scene, since members are built in
    // that order and each of these uses the one before.
    RoutineTest() : worker(scene.Add("worker")->Add<Worker>()) {}
    void Say(const std::string& word) { said += word + " "; }
    std::string TakeSaid() { return std::exchange(said, ""); }

    // The name is taken by value because the routine lives on after the call; a reference to a
    // temporary would dangle at the first wait. Count("a", 2) says a0, waits, says a1, waits, then
    // says a-end, so it needs as many frames as its count.
    Routine Count(std::string name, int frames) {
        for (int n = 0; n < frames; ++n) {
            Say(name + std::to_string(n));
            co_await NextFrame();
        }
        Say(name + "-end");
    }
    Routine WaitFor(RoutineHandle other) {
        RoutineEnd end = co_await other;
        Say(end == RoutineEnd::ENDED ? "ended" : "stopped");
    }

    Runtime runtime;
    Scene& scene = runtime.AddScene("test");
    Worker* worker;
    std::string said;
};

TEST_F(RoutineTest, RunsToItsFirstWaitAndResumesInTheOrderOfSleeping) {
    worker->Run(Count("a", 2));
    worker->Run(Count("b", 1));
    // No frame has run yet: Run itself carries a routine as far as its first wait.
    EXPECT_EQ(TakeSaid(), "a0 b0 ");
    runtime.RunFrame(0.01);
    EXPECT_EQ(TakeSaid(), "a1 b-end ");
    runtime.RunFrame(0.01);
    EXPECT_EQ(TakeSaid(), "a-end ");
}

TEST_F(RoutineTest, AWaiterGoesOnInTheStepInWhichTheOtherEndsOrIsStopped) {
    RoutineHandle counting = worker->Run(Count("a", 1));
    worker->Run(WaitFor(counting));
    runtime.RunFrame(0.01);
    EXPECT_EQ(TakeSaid(), "a0 a-end ended ");
    worker->Run(WaitFor(counting));  // long ended: at once
    EXPECT_EQ(TakeSaid(), "ended ");

    RoutineHandle second = worker->Run(Count("b", 9));
    // This waiter belongs to another object, so its owner is not the one whose routine is stopped.
    RoutineHandle waiter = scene.Add("other")->Add<Worker>()->Run(WaitFor(second));
    second.Stop();
    runtime.RunFrame(0.01);
    EXPECT_EQ(TakeSaid(), "b0 stopped ");
    // Being told that the other was stopped doesn't stop the waiter, which runs to its own end.
    EXPECT_TRUE(waiter.HasEnded() && !waiter.WasStopped());
}

TEST_F(RoutineTest, MayStopOrDestroyItsOwnerAndRunsOnToItsNextWait) {
    // The captured this lives in the lambda object and not in the routine, so the lambda has to
    // outlive the routines made from it. The parameter how is copied into the routine.
    auto selfEnding = [this](std::function<void()> how) -> Routine {
        co_await NextFrame();
        how();
        Say("still here");
        co_await NextFrame();
        Say("never");
    };
    // Destroy comes last because the passes share one worker, which is no longer usable
    // afterwards.
    for (const std::function<void()>& how : std::initializer_list<std::function<void()>>{
             [&] { worker->StopRoutines(); }, [&] { worker->object->SetActive(false); },
             [&] { worker->object->Destroy(); }}) {
        // Undoes the SetActive(false) of the pass before.
        worker->object->SetActive(true);
        RoutineHandle handle = worker->Run(selfEnding(how));
        // The first frame calls how; the others give "never" its chance to appear.
        for (int n = 0; n < 4; ++n) runtime.RunFrame(0.01);
        EXPECT_EQ(TakeSaid(), "still here ");
        EXPECT_TRUE(handle.WasStopped());
    }
}

TEST_F(RoutineTest, InnerRoutinesEndWithTheOuterOneAndInactiveOwnersRunNothing) {
    auto outer = [this]() -> Routine {
        Routine inner = Count("i", 1);
        co_await std::move(inner);
        Say("outer");
        Routine second = Count("j", 5);
        co_await std::move(second);
        Say("never");
    };
    RoutineHandle handle = worker->Run(outer());
    runtime.RunFrame(0.01);
    // One frame covers all this: i ends, the outer routine goes on in the same step and j runs to
    // its first wait.
    EXPECT_EQ(TakeSaid(), "i0 i-end outer j0 ");
    handle.Stop();
    runtime.RunFrame(0.01);
    // Had j outlived the outer routine, j1 would be said here.
    EXPECT_EQ(TakeSaid(), "");

    worker->object->SetActive(false);
    EXPECT_TRUE(worker->Run(Count("x", 1)).HasEnded());
    EXPECT_EQ(TakeSaid(), "");
}

TEST_F(RoutineTest, WaitsGoByTheirOwnClocks) {
    auto wait = [this](auto what, std::string name) -> Routine {
        co_await what;
        Say(name);
    };
    bool open = false;
    // At half speed the first frame adds 0.25 real and 0.125 scaled seconds, the second brings
    // them to 1 and 0.5. The frame of 5 seconds adds no scaled time, and the last one adds the
    // missing 0.5 at full speed.
    runtime.clock.SetTimeScale(0.5f);
    worker->Run(wait(Seconds(1), "scaled"));
    worker->Run(wait(RealSeconds(1), "real"));
    worker->Run(wait(NextFixedStep(), "fixed"));
    worker->Run(wait(EndOfFrame(), "end"));
    auto until = [&]() -> Routine {
        Until condition([&] { return open; });
        co_await condition;
        Say("open");
    };
    worker->Run(until());
    runtime.RunFrame(0.25);
    EXPECT_EQ(TakeSaid(), "fixed end ");
    runtime.RunFrame(0.75);
    EXPECT_EQ(TakeSaid(), "real ");
    open = true;
    runtime.clock.SetTimeScale(0);  // scaled time and fixed steps stand still
    worker->Run(wait(NextFixedStep(), "fixed"));
    runtime.RunFrame(5);
    EXPECT_EQ(TakeSaid(), "open ");
    runtime.clock.SetTimeScale(1);
    runtime.RunFrame(0.5);
    EXPECT_EQ(TakeSaid(), "fixed scaled ");
}

TEST_F(RoutineTest, AnExceptionEndsOnlyItsOwnRoutine) {
    auto failing = [this]() -> Routine {
        co_await NextFrame();
        throw std::runtime_error("expected by the test");
    };
    RoutineHandle bad = worker->Run(failing());
    worker->Run(Count("a", 1));
    runtime.RunFrame(0.01);
    EXPECT_EQ(TakeSaid(), "a0 a-end ");
    EXPECT_TRUE(bad.HasEnded());
}

TEST_F(RoutineTest, FixedStepsFollowTheTimeScaleAndAreBounded) {
    struct Counter : Component {
        int steps = 0;
        void FixedUpdate() override { ++steps; }
    };
    auto* counter = scene.Add("counter")->Add<Counter>();
    auto stepsIn = [&](float scale, double seconds) {
        runtime.clock.SetTimeScale(scale);
        counter->steps = 0;
        // However long the span, it is cut into 60 frames, so the bound below is 20 steps a frame.
        for (int n = 0; n < 60; ++n) runtime.RunFrame(seconds / 60);
        return counter->steps;
    };
    EXPECT_NEAR(stepsIn(1, 1), 60, 1);
    // Still 60 steps in half a scaled second: slowing down makes a step cover less scaled time
    // instead of making steps rarer.
    EXPECT_NEAR(stepsIn(0.5f, 1), 60, 1);
    EXPECT_NEAR(stepsIn(4, 1), 240, 4);
    EXPECT_EQ(stepsIn(0, 1), 0);
    EXPECT_EQ(stepsIn(-1, 1), 0);
    EXPECT_EQ(stepsIn(NAN, 1), 0);
    EXPECT_LE(stepsIn(1e6f, 1), 60 * 20);
}

}
