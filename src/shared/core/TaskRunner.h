// Waits for tasks on the main thread and says how they ended.
//
//     TaskRunner::Instance().Run<User>(task, 15, [this](std::optional<User> user, std::exception_ptr error) {
//         ...
//     });
#pragma once

#include <functional>
#include <optional>

#include "engine/base/Task.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class TaskRunner : public Singleton<TaskRunner> {
public:
    // Calls back once, in a later frame: with the result, or with the reason. That is a TimeoutError after
    // more than `timeout` real seconds (the task itself runs on, unwatched), a CancelledError, or the task's
    // own.
    template <class T>
    void Run(
        Task<T> task, float timeout,
        std::function<void(std::optional<T> result, std::exception_ptr error)> callback) {
        DeferredCalls::Run(Wait<T>(std::move(task), timeout, std::move(callback)));
    }

private:
    template <class T>
    static Routine Wait(
        Task<T> task, float timeout, std::function<void(std::optional<T>, std::exception_ptr)> callback) {
        const double start = GetClock().realTime;
        Until ended([&] { return task.HasEnded() || GetClock().realTime - start > timeout; });
        co_await std::move(ended);
        const TaskState state = task.State();
        callback(state == TaskState::COMPLETED ? task.Result() : std::nullopt, ErrorOf(state, task.Error()));
    }
    static std::exception_ptr ErrorOf(TaskState state, std::exception_ptr own);
};

}
