/*
 * Keeps running statistics; the extremes cover everything since the last Reset, even where the
 * mean covers only the window.
 */
#include "src/shared/core/Counter.h"

#include <algorithm>
#include <numeric>

namespace Brastel {

// Old values may stay in the window, as count keeps GetAverage from reading them.
void Counter::Reset() {
    last = 0;
    min = std::numeric_limits<float>::max();
    max = std::numeric_limits<float>::lowest();
    next = count = 0;
    sum = 0;
}

void Counter::Add(float value) {
    if (!window.empty()) {
        // With a window of 3, adding 1, 2, 3, 4 leaves 4, 2, 3, and the mean is 3.
        window[next] = value;
        next = (next + 1) % window.size();
    }
    last = value;
    min = std::min(min, value);
    max = std::max(max, value);
    sum += value;
    ++count;
}

float Counter::GetAverage() const {
    if (count == 0) return 0;
    if (window.empty()) return sum / float(count);
    size_t used = std::min(count, window.size());
    return std::accumulate(window.begin(), window.begin() + std::ptrdiff_t(used), 0.0f) / float(used);
}

}
