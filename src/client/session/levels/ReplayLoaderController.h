// Gives any screen the replay of a run as a file on this device: one that was downloaded before, or one from
// the hosted storage.
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "src/client/backend/ReplayLoaderResult.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class ReplayLoaderController : public Singleton<ReplayLoaderController> {
public:
    // The path comes with SUCCESS alone; the exception is why it failed, where there is one.
    using Callback =
        std::function<void(ReplayLoaderResult result, const std::string& path, std::exception_ptr)>;

    // Calls back once: before this returns when nothing has to be downloaded.
    virtual void LoadReplay(
        const std::string& levelId, int32_t levelVersion, const std::string& runId, Callback callback);
};

}
