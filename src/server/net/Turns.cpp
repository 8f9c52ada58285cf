/*
 * Keeps a line for each name and lets at most atOnce holders of it go on together. Take gives a
 * Turn at once or waits on a timer; the destructor of a Turn calls GiveBack, which wakes the first
 * waiter. The lines are shared with the turns, as a Turn may outlive its Turns.
 */
#include "src/server/net/Turns.h"

#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <map>
#include <unordered_map>

namespace Brastel {

namespace asio = boost::asio;

struct Turn::Lines {
    explicit Lines(int atOnce) : atOnce(atOnce) {}

    struct Waiter {
        asio::steady_timer timer;
        bool isCalled = false;
    };
    struct Line {
        int taken = 0;
        std::multimap<int64_t, std::shared_ptr<Waiter>> waiters;
    };

    // The turn passes on to the next one.
    void GiveBack(const std::string& name) {
        const auto found = lines.find(name);
        if (found == lines.end()) return;  // the server ends
        auto& [taken, waiters] = found->second;
        if (!waiters.empty()) {
            // Set before the timer is cancelled, as the flag alone tells a call from a timeout.
            // taken stays as it is: with atOnce 1 the place goes straight from one to the next.
            waiters.begin()->second->isCalled = true;
            waiters.begin()->second->timer.cancel();
            waiters.erase(waiters.begin());
        } else if (--taken == 0) {
            lines.erase(found);
        }
    }

    const int atOnce;
    std::unordered_map<std::string, Line> lines = {};
};

Turn::~Turn() {
    if (line) line->GiveBack(name);
}

Turns::Turns(int atOnce) : lines(std::make_shared<Turn::Lines>(atOnce)) {}

// Coroutines that never go on are destroyed later, with their turns.
Turns::~Turns() { lines->lines.clear(); }

asio::awaitable<Turn> Turns::Take(std::string name, int64_t place, Time latest) {
    // The reference holds across the wait: an unordered_map doesn't move its elements, and a line
    // with waiters isn't erased.
    Turn::Lines::Line& line = lines->lines[name];
    if (line.taken < lines->atOnce) {
        ++line.taken;
        co_return Turn(lines, std::move(name), false);
    }
    const auto executor = co_await asio::this_coro::executor;
    const auto waiter =
        std::make_shared<Turn::Lines::Waiter>(Turn::Lines::Waiter{asio::steady_timer(executor, latest)});
    const auto entry = line.waiters.emplace(place, waiter);
    boost::system::error_code cancelled;
    co_await waiter->timer.async_wait(asio::redirect_error(asio::use_awaitable, cancelled));
    if (waiter->isCalled) co_return Turn(lines, std::move(name), true);
    line.waiters.erase(entry);
    co_return Turn();
}

}
