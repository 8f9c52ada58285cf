/*
 * Keeps work in a multimap sorted by due date on the steady clock. After, Every and InPortions all
 * end in Add, and RunNext takes the earliest entry out and runs it. Repeated work is work that
 * adds itself again.
 */
#include "src/server/Schedule.h"

namespace Brastel {

namespace {

constexpr TimeSpan BETWEEN_PORTIONS = TimeSpan::FromMilliseconds(10);
constexpr const char* FAILURE = "a job of the server failed";

}

void Schedule::After(TimeSpan delay, std::function<void()> work) {
    Add(clock.Steady() + delay, std::move(work));
}

void Schedule::Every(TimeSpan interval, std::function<void()> work) {
    After(interval, [this, interval, work = std::move(work)]() mutable {
        // Hands on a copy, as this one has yet to run. The interval thus counts from start to
        // start.
        Every(interval, work);  // first, as the work may fail
        work();
    });
}

void Schedule::InPortions(TimeSpan interval, std::function<bool()> portion) {
    AddPortion(interval, interval, std::move(portion));
}

void Schedule::AddPortion(TimeSpan delay, TimeSpan interval, std::function<bool()> portion) {
    After(delay, [this, interval, portion = std::move(portion)] {
        TimeSpan next = interval;
        try {
            if (portion()) next = BETWEEN_PORTIONS;
        } catch (...) {
            // Caught here and not left to RunNext, as the line that adds the next portion would be
            // skipped and the chain would end.
            failures.TellError(FAILURE);
        }
        AddPortion(next, interval, portion);
    });
}

void Schedule::Add(DateTime date, std::function<void()> work) {
    // Asked before the insertion, which would make the new work the first itself.
    const bool isEarlier = works.empty() || date < works.begin()->first;
    works.emplace(date, std::move(work));
    if (isEarlier && onEarlier) onEarlier();
}

bool Schedule::RunNext() {
    if (works.empty() || works.begin()->first > clock.Steady()) return false;
    // Taken out before it runs, as the work may add to the map.
    const std::function<void()> work = std::move(works.begin()->second);
    works.erase(works.begin());
    try {
        work();
    } catch (...) {
        failures.TellError(FAILURE);
    }
    return true;
}

void Schedule::RunDue() {
    const DateTime now = clock.Steady();
    for (auto due = std::distance(works.begin(), works.upper_bound(now)); due > 0; --due) RunNext();
}

std::optional<TimeSpan> Schedule::UntilNext() const {
    if (works.empty()) return std::nullopt;
    return std::max(works.begin()->first - clock.Steady(), TimeSpan{});
}

}
