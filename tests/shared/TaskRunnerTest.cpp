/*
 * Checks how the end of a task reaches its waiter. The runner looks at the task during a frame and
 * calls back with a result or an error, also when the time limit is over. A task may be completed
 * on another thread, but its callback waits for RunFrame. Errors of tasks without a waiter go to
 * the log instead.
 */
#include "src/shared/core/TaskRunner.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Log.h"

namespace Brastel {

TEST(TaskRunner, SaysHowATaskEnded) {
    Runtime runtime;
    TaskRunner* runner = runtime.AddScene("main").Add()->Add<TaskRunner>();
    // Time limits have to work while the game is paused, so game time stands still here.
    runtime.clock.SetTimeScale(0);
    std::string said;
    auto run = [&](const TaskSource<int>& source) {
        said.clear();
        runner->Run<int>(source.GetTask(), 10, [&](std::optional<int> result, std::exception_ptr error) {
            if (result) said += std::to_string(*result);
            if (!error) return;
            try {
                std::rethrow_exception(error);
            } catch (...) {
                said += Log::CurrentException();
            }
        });
    };
    TaskSource<int> done, cancelled, faulted, endless;
    std::thread([&] { done.Complete(7); }).join();
    done.Cancel();  // too late
    run(done);
    EXPECT_EQ(said, "");
    runtime.RunFrame(0.01);
    EXPECT_EQ(said, "7");

    cancelled.Cancel();
    run(cancelled);
    runtime.RunFrame(0.01);
    EXPECT_EQ(said, "CancelledError: the task was cancelled");

    faulted.Fail(std::make_exception_ptr(FileError("its own")));
    run(faulted);
    runtime.RunFrame(0.01);
    EXPECT_EQ(said, "FileError: its own");

    run(endless);
    // Exactly 10 s is still within the limit; the next frame is over it.
    runtime.RunFrame(10);
    EXPECT_EQ(said, "");
    runtime.RunFrame(0.01);
    EXPECT_EQ(said, "TimeoutError: the task took too long");
    // A result after the timeout must not lead to a second callback.
    endless.Complete(1);
    runtime.RunFrame(0.01);
    EXPECT_EQ(said, "TimeoutError: the task took too long");
}

TEST(Task, ErrorsThatNobodyWaitsForAreLogged) {
    std::string log;
    Log::SetListener([&](LogLevel, std::string_view message) { log += std::string(message) + "|"; });
    TaskSource<> before, after, fine;
    before.Fail(std::make_exception_ptr(FileError("first")));
    // The list copies the sources, but copies share one task: after fails only later and is logged
    // all the same.
    for (const TaskSource<>& source : {before, after, fine}) source.GetTask().LogExceptionIfFaulted();
    after.Fail(std::make_exception_ptr(FileError("second")));
    fine.Complete();
    // The listener refers to a local string, so it must be removed before the test ends.
    Log::SetListener({});
    EXPECT_EQ(log, "FileError: first|FileError: second|");
}

}
