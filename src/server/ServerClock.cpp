#include "src/server/ServerClock.h"

namespace Brastel {

void ServerClock::Look() {
    constexpr TimeSpan DAY = TimeSpan::FromDays(1), MONTH = TimeSpan::FromDays(30);
    static const DateTime EARLIEST = DateTime::Of(2026, 1, 1);  // there was no such game before
    const DateTime before = Now(), machine = Whole(DateTime::Now() + offset + error);
    if (machine < std::max(given - MONTH, EARLIEST)) return;
    const TimeSpan wasThere = std::max(Steady() - looked, TimeSpan()), ahead = before - machine;
    const bool isSlow = ahead > TimeSpan() && ahead <= DAY + DAY;
    const DateTime now = isSlow ? Whole(before - std::min(ahead, TimeSpan{wasThere.ticks / 2})) : machine;
    if (now > before + DAY) back = now;
    // After a mistake time has to catch up first: nothing is given twice.
    given = given + std::clamp(now - std::max(date, given), TimeSpan(), wasThere + DAY);
    date = now;
    looked = Steady();
}

}
