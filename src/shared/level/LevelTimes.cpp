/*
 * Grades a time from the best medal down. A time equal to a limit still earns its medal.
 */
#include "src/shared/level/LevelTimes.h"

namespace Brastel {

MedalType LevelTimes::FindMedal(int64_t time, int64_t championMedalTime) const {
    if (championMedalTime > 0 && time <= championMedalTime) return MedalType::CHAMPION;
    if (time <= authorTime) return MedalType::AUTHOR;
    if (time <= goldMedalTime) return MedalType::GOLD;
    return time <= silverMedalTime ? MedalType::SILVER : MedalType::BRONZE;
}

}
