// Statistics of a measured number: the last, smallest and largest value, and the mean of the latest ones.
#pragma once

#include <cstddef>
#include <limits>
#include <vector>

namespace Brastel {

class Counter {
public:
    // A window of 0 takes the mean of everything.
    explicit Counter(int windowSize) : window(windowSize > 0 ? std::size_t(windowSize) : 0) {}

    void Reset();
    void Add(float value);
    float GetAverage() const;

    float last = 0, min = std::numeric_limits<float>::max(), max = std::numeric_limits<float>::lowest();

private:
    std::vector<float> window;  // a ring
    std::size_t next = 0, count = 0;
    float sum = 0;
};

}
