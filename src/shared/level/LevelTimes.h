// How long the author of a level took, and what its medals ask for. Every record of a level tells it.
#pragma once

#include <cstdint>

#include "src/shared/level/LapTimes.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

// In milliseconds; 0: none.
struct LevelTimes {
    int64_t authorTime = 0;
    LapTimes authorLapTimes;
    int64_t silverMedalTime = 0, goldMedalTime = 0;

protected:
    // At least bronze. Not all levels have a champion.
    MedalType FindMedal(int64_t time, int64_t championMedalTime) const;
};

}
