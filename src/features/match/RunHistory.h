// Keeps the player's lists of runs short: each run leaves a replay of some 50 KB on the device.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "src/shared/core/RecordList.h"
#include "src/shared/records/levels/LocalRun.h"

namespace Brastel {

// Removes all but the newest `count` runs and those that are still needed, with their replays. 0 keeps all.
void LimitRunHistory(
    RecordList<LocalRun>& runs, int32_t count, std::string_view whatTheyAre,
    const std::function<bool(const LocalRun&)>& isNeeded = nullptr);

}
