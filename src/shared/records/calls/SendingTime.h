// How long a large body, such as a level or the replay of a long run, may be on its way to the servers.
#pragma once

#include <cstddef>

namespace Brastel {

// Seconds, beside what every call may take. Phones are far from fast everywhere.
constexpr double SendingTime(size_t bytes) {
    constexpr double SLOWEST = 64 << 10;  // bytes a second
    return double(bytes) / SLOWEST;
}

}
