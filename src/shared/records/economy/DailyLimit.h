// What comes again every day at the same time, as counters that start anew.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel {

// The first time that lies ahead, whole periods away from the given one.
inline DateTime GetNextDate(DateTime one, TimeSpan period, DateTime now) {
    const int64_t left = (one - now).ticks % period.ticks;
    return now + TimeSpan{left > 0 ? left : left + period.ticks};
}

// Whether it is time, and when the next time is. Where that lies further ahead than a period, a clock was
// ahead by mistake: it comes after what has been given already.
inline bool IsDue(DateTime& nextDate, TimeSpan period, DateTime now, DateTime given) {
    if (nextDate > now + period) nextDate = GetNextDate(nextDate, period, given);
    const bool isDue = nextDate < now;
    if (isDue) nextDate = GetNextDate(nextDate, period, now);
    return isDue;
}

// Whether a wait of that length is over. It is as well when a clock that was ahead by mistake has begun it.
inline bool IsOver(DateTime end, TimeSpan length, DateTime now) { return end <= now || end > now + length; }

// Clears the counter when it is time.
inline void UpdateDailyLimit(int& count, DateTime& nextRefreshDate, int refreshSeconds, DateTime now) {
    if (IsDue(nextRefreshDate, TimeSpan::FromSeconds(refreshSeconds), now, now)) count = 0;
}

}
