// Work for all processors at once.
#pragma once

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

namespace Brastel {

// Calls work(0) to work(count - 1), in no certain order. Throws what the first of them threw, after all have
// ended.
void InParallel(size_t count, const auto& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (size_t n = 0; n < std::min<size_t>(count, std::thread::hardware_concurrency()); ++n) {
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t task = next++; task < count; task = next++) work(task);
        }));
    }
    for (auto& worker : workers) worker.wait();
    for (auto& worker : workers) worker.get();
}

}
