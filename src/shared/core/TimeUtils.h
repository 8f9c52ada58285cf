// What the time of day means to the game.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel::TimeUtils {

// From 19:00 to 6:59 on that clock.
inline bool IsNight(DateTime time = DateTime::LocalNow()) {
    int hour = time.GetParts().hour;
    return hour > 18 || hour < 7;
}

}
