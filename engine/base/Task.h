// Work that ends later, perhaps on another thread: a download, a sign-in, a file being written. Who started
// it looks at its task on the main thread, once a frame.
//
//     TaskSource<Bytes> source;
//     StartDownload(source);                       // ends with source.Complete(bytes) or source.Fail(...)
//     Task<Bytes> task = source.GetTask();
//     co_await Ended(task);
#pragma once

#include <atomic>
#include <exception>
#include <memory>
#include <optional>
#include <utility>

#include "engine/base/Log.h"

namespace Brastel {

enum class TaskState { RUNNING, COMPLETED, CANCELLED, FAULTED };

struct NoResult {};

template <class T = NoResult>
class Task {
public:
    bool HasEnded() const { return State() != TaskState::RUNNING; }
    TaskState State() const { return shared->state.load(); }
    // Once it is completed; empty before and otherwise.
    const std::optional<T>& Result() const { return shared->result; }
    // Why it faulted; empty otherwise.
    std::exception_ptr Error() const { return shared->error; }

    // For work that nobody waits for: its error goes into the log, now or as soon as it faults.
    void LogExceptionIfFaulted() const {
        shared->logsError = true;
        LogError();
    }

private:
    void LogError() const {
        if (State() != TaskState::FAULTED || !shared->logsError.exchange(false)) return;
        try {
            std::rethrow_exception(shared->error);
        } catch (...) {
            Log::Error(Log::CurrentException());
        }
    }

    template <class>
    friend class TaskSource;
    struct Shared {
        std::atomic<TaskState> state{TaskState::RUNNING};
        std::atomic<bool> taken{false}, logsError{false};
        std::optional<T> result;
        std::exception_ptr error;
    };
    std::shared_ptr<Shared> shared = std::make_shared<Shared>();
};

// The end of whoever does the work. Copies share the task; the first end counts, later ones are ignored.
template <class T = NoResult>
class TaskSource {
public:
    const Task<T>& GetTask() const { return task; }

    void Complete(T result = {}) {
        End(TaskState::COMPLETED, [&] { task.shared->result = std::move(result); });
    }
    void Fail(std::exception_ptr error) {
        End(TaskState::FAULTED, [&] { task.shared->error = std::move(error); });
    }
    void Cancel() {
        End(TaskState::CANCELLED, [] {});
    }

private:
    template <class Fill>
    void End(TaskState state, Fill&& fill) {
        if (task.shared->taken.exchange(true)) return;
        fill();
        task.shared->state.store(state);
        task.LogError();
    }

    Task<T> task;
};

}
