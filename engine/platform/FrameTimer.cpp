/*
 * Three clocks share the work: thread time measures what a frame cost, monotonic time paces the
 * next one, and boot time, which runs on during sleep, gives the step that Next returns. Each call
 * of Next books the finished frame before it waits. The thread clock is that of the caller, so the
 * constructor and Next have to run on the same thread.
 */
#include "engine/platform/FrameTimer.h"

#include <time.h>

#include <algorithm>

#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"

namespace Brastel {

namespace {

constexpr int64_t SECOND = 1'000'000'000;

int64_t Now(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return time.tv_sec * SECOND + time.tv_nsec;
}

}

FrameTimer::FrameTimer()
    : last(Now(CLOCK_BOOTTIME)),
      lastAwake(Now(CLOCK_MONOTONIC)),
      lastWorked(Now(CLOCK_THREAD_CPUTIME_ID)),
      due(lastAwake) {}

double FrameTimer::Next() {
    const int64_t worked = Now(CLOCK_THREAD_CPUTIME_ID);
    FrameTimes& times = Runtime::Current().Service<FrameTimes>();
    times.Add(worked - lastWorked);
    lastWorked = worked;

    if (targetFrameRate > 0) Wait(SECOND / targetFrameRate);
    const int64_t now = Now(CLOCK_BOOTTIME), awake = Now(CLOCK_MONOTONIC);
    const int64_t seconds = now - last, secondsAwake = awake - lastAwake;
    last = now;
    lastAwake = awake;
    // 10 s of boot time against 4 s of awake time means 6 s of sleep; a difference of up to a
    // second is not booked as sleep.
    if (seconds - secondsAwake > SECOND) {
        Application::Current().NoteSleep();
        times.asleep += seconds - secondsAwake;
    }
    return double(seconds) / SECOND;
}

void FrameTimer::Wait(int64_t period) {
    const int64_t now = Now(CLOCK_MONOTONIC);
    // A display that paces the frames may be a little early: holding such a frame up would miss its moment.
    const int64_t start = due - period / 4;
    if (now < start) {
        timespec time{start / SECOND, start % SECOND};
        clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &time, nullptr);
    }
    // After a late frame the plan starts anew from now, so missed frames are not made up for in a
    // burst.
    due = std::max(due, now) + period;
}

}
