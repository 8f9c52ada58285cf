// Threads that share a line of work. They take it in its order, and end all of it before the program ends.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Brastel {

// Runs queued functions on a fixed number of threads. Add puts work at the back and wakes one
// thread; Run takes it from the front. `mutex` guards `waiting` and `ending`, and is not held
// while work runs, so work may itself call Add. With one thread, pieces of work run strictly one
// after another.
class ThreadPool {
public:
    explicit ThreadPool(int count) {
        for (int n = 0; n < count; ++n) threads.emplace_back([this] { Run(); });
    }
    // Sets `ending` under the lock, so that no thread misses it between its check and its sleep,
    // then waits for all of them.
    ~ThreadPool() {
        {
            std::scoped_lock lock(mutex);
            ending = true;
        }
        changed.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Add(std::function<void()> work) {
        {
            std::scoped_lock lock(mutex);
            waiting.push_back(std::move(work));
        }
        changed.notify_one();
    }

private:
    void Run() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return ending || !waiting.empty(); });
            // Empty after waking means that the end has come. As long as work is left, it is done
            // even when `ending` is set.
            if (waiting.empty()) return;
            std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            // Work must not throw: an exception that leaves a thread's function ends the program.
            work();
            // Destroys what the work had captured before the lock is taken again, since those
            // destructors may take long or call Add.
            work = nullptr;
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    bool ending = false;
    std::vector<std::thread> threads;
};

}
