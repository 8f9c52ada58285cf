// Time that this thread has worked, without what others do on the same cores: say a processor that stands in
// for a graphics card.
#pragma once

#include <ctime>

namespace Brastel {

inline double ThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

}
