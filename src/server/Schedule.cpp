#include "src/server/Schedule.h"

#include <vector>

#include "engine/base/Log.h"

namespace Brastel {

void Schedule::After(TimeSpan delay, std::function<void()> work) {
    Add(clock.Steady() + delay, std::move(work));
}

void Schedule::Every(TimeSpan interval, std::function<void()> work) {
    After(interval, [this, interval, work = std::move(work)]() mutable {
        Every(interval, work);  // first, as the work may fail
        work();
    });
}

void Schedule::Add(DateTime date, std::function<void()> work) {
    const bool isEarlier = works.empty() || date < works.begin()->first;
    works.emplace(date, std::move(work));
    if (isEarlier && onEarlier) onEarlier();
}

void Schedule::RunDue() {
    // What they add for now waits for the next turn.
    std::vector<std::function<void()>> due;
    for (const DateTime now = clock.Steady(); !works.empty() && works.begin()->first <= now;) {
        due.push_back(std::move(works.begin()->second));
        works.erase(works.begin());
    }
    for (const auto& work : due) {
        try {
            work();
        } catch (...) {
            Log::Error("a job of the server failed: " + Log::CurrentException());
        }
    }
}

std::optional<TimeSpan> Schedule::UntilNext() const {
    if (works.empty()) return std::nullopt;
    return std::max(works.begin()->first - clock.Steady(), TimeSpan{});
}

}
