// What the race documents of all modes ask of their players and of the clock.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "src/shared/core/Find.h"

namespace Brastel {

// The lower of two times that may be missing (0 or less).
inline int64_t BetterTime(int64_t a, int64_t b) {
    return a <= 0 ? std::max<int64_t>(b, 0) : b <= 0 ? a : std::min(a, b);
}

template <class Players>
int64_t BestTimeOf(const Players& players) {
    int64_t best = 0;
    for (const auto& player : players) best = BetterTime(best, player.time);
    return best;
}

// Appends those whose user id is on the list.
template <class T>
void CollectUnready(
    const std::vector<T>& players, const std::vector<std::string>& unreadyPlayerIds,
    std::vector<const T*>& unready) {
    for (const T& player : players) {
        if (Contains(unreadyPlayerIds, player.id)) unready.push_back(&player);
    }
}

// Milliseconds until a phase of that length ends, never below 0. The offset is that of the server's clock.
inline int64_t RemainingMillis(int durationSeconds, DateTime since, float offsetSeconds, DateTime now) {
    int64_t elapsed = (now + TimeSpan::FromSeconds(offsetSeconds) - since).ticks;
    int64_t left = durationSeconds * TimeSpan::TICKS_PER_SECOND - elapsed;
    return std::max<int64_t>(left / TimeSpan::TICKS_PER_MILLISECOND, 0);
}

}
