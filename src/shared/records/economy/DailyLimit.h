// Counters that start again every day at the same time.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel {

// Clears the counter when its date has passed, and moves the date to the first one that lies ahead.
inline void UpdateDailyLimit(int& count, DateTime& nextRefreshDate, int refreshSeconds, DateTime now) {
    if (nextRefreshDate >= now) return;
    count = 0;
    int64_t period = refreshSeconds * TimeSpan::TICKS_PER_SECOND;
    int64_t missed = ((now - nextRefreshDate).ticks + period - 1) / period;
    nextRefreshDate = nextRefreshDate + TimeSpan{missed * period};
}

}
