// What comes again every day at the same time, as counters that start anew.
//
// A date that lies further ahead than a whole period was set by a clock that was wrong for a while: it is
// due.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel {

// The first time that lies ahead, whole periods away from the given one.
inline DateTime GetNextDate(DateTime one, TimeSpan period, DateTime now) {
    const int64_t left = (one - now).ticks % period.ticks;
    return now + TimeSpan{left > 0 ? left : left + period.ticks};
}

// Clears the counter when its date has passed, and moves the date to the next one.
inline void UpdateDailyLimit(int& count, DateTime& nextRefreshDate, int refreshSeconds, DateTime now) {
    const TimeSpan period = TimeSpan::FromSeconds(refreshSeconds);
    if (nextRefreshDate >= now && nextRefreshDate <= now + period) return;
    count = 0;
    nextRefreshDate = GetNextDate(nextRefreshDate, period, now);
}

}
