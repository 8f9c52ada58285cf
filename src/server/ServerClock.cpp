/*
 * Reconciles the server's time with the machine's clock. Look sets date, given and back, from
 * which Now goes on by the steady clock until the next look.
 */
#include "src/server/ServerClock.h"

#include "src/server/TimeKeeping.h"

namespace Brastel {

DateTime ServerClock::Stamp(DateTime newest) {
    constexpr TimeSpan LITTLE = TimeSpan::FromMilliseconds(1);
    // Only a clock that was ahead by mistake can have made that one.
    if (last > Now() + TimeSpan::FromMinutes(1)) last = {};
    // Two stamps within one millisecond still differ: the second is one millisecond later.
    last = std::max(Now(), last + LITTLE);
    return std::max(last, newest + LITTLE);
}

DateTime ServerClock::Machine() const {
    const DateTime now = DateTime::Now() + offset + error;
    if (!stopped) return Whole(now);
    const std::chrono::nanoseconds since = std::chrono::steady_clock::now() - *stopped;
    // Takes off the real time since the first Turn, so only offset moves the clock.
    return Whole(now - TimeSpan{since.count() / 100});
}

void ServerClock::Turn(TimeSpan time) {
    if (!stopped) stopped = std::chrono::steady_clock::now();
    offset = offset + time;
}

void ServerClock::Look() {
    constexpr TimeSpan DAY = TimeSpan::FromDays(1), MONTH = TimeSpan::FromDays(30);
    const DateTime before = Now(), machine = Machine();
    if (machine < given - MONTH || !IsClockSet(machine)) return;
    const TimeSpan wasThere = std::max(Steady() - looked, TimeSpan()), ahead = before - machine;
    const bool isSlow = ahead > TimeSpan() && ahead <= DAY + DAY;
    // Set back an hour and looked at after 10 seconds, the clock gives up 5 of them and so
    // advances 5.
    const DateTime now = isSlow ? Whole(before - std::min(ahead, TimeSpan{wasThere.ticks / 2})) : machine;
    if (now > before + DAY || now < back) back = now;
    // After a mistake time has to catch up first: nothing is given twice.
    given = given + std::clamp(now - std::max(date, given), TimeSpan(), wasThere + DAY);
    // Must change together with looked, as Now adds to date what has passed since then.
    date = now;
    looked = Steady();
}

}
