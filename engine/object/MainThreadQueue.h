// Work that other threads leave for the main thread. They may hold on to it beyond the end of the runtime;
// what comes too late is dropped.
#pragma once

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace Brastel {

class MainThreadQueue {
public:
    void Add(std::function<void()> item) {
        std::scoped_lock lock(mutex);
        items.push_back(std::move(item));
    }
    std::vector<std::function<void()>> Take() {
        std::scoped_lock lock(mutex);
        return std::exchange(items, {});
    }

private:
    std::mutex mutex;
    std::vector<std::function<void()>> items;
};

}
