// The one clock of the server.
#pragma once

#include <algorithm>
#include <chrono>

#include "engine/data/DateTime.h"

namespace Brastel {

class ServerClock {
public:
    // In whole milliseconds, as clients read dates.
    DateTime Now() const { return Whole(DateTime::Now() + offset); }
    // For spans of time: goes on evenly, also when somebody sets the machine's clock meanwhile.
    DateTime Steady() const {
        const std::chrono::nanoseconds passed = std::chrono::steady_clock::now() - start;
        return Whole(startDate + TimeSpan{passed.count() / 100} + offset);
    }
    // Later than every stamp before: clients tell new events, invitations and requests from old ones by their
    // dates alone.
    DateTime Stamp() { return last = std::max(Now(), last + TimeSpan::FromMilliseconds(1)); }
    // Those of before the server began.
    void StampAfter(DateTime date) { last = std::max(last, date); }

    TimeSpan offset;  // tests travel with it

private:
    static DateTime Whole(DateTime date) {
        return date - TimeSpan{date.ticks % TimeSpan::TICKS_PER_MILLISECOND};
    }

    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    const DateTime startDate = DateTime::Now();
    DateTime last;
};

}
