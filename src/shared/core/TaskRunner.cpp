/*
 * Registers the component and turns a task's state into the error for its callback.
 */
#include "src/shared/core/TaskRunner.h"

namespace Brastel {

REGISTER_COMPONENT(TaskRunner)

std::exception_ptr TaskRunner::ErrorOf(TaskState state, std::exception_ptr own) {
    switch (state) {
        // Wait asks only after its waiting ended, so a task still running has exceeded its time.
        case TaskState::RUNNING:
            return std::make_exception_ptr(TimeoutError("the task took too long"));
        case TaskState::CANCELLED:
            return std::make_exception_ptr(CancelledError("the task was cancelled"));
        default:
            return own;
    }
}

}
