// Paces the frames of the main loop and measures the real time between them.
#pragma once

#include <array>
#include <cstdint>

namespace Brastel {

// How long the main thread has worked on each of the latest frames, in nanoseconds; waiting doesn't count.
// Runtime::Current().Service<FrameTimes>() has those of the main loop.
struct FrameTimes {
    std::array<int64_t, 128> times{};  // 0 for frames that haven't been yet
    int64_t count = 0;                 // of all frames; the latest stands at (count - 1) % 128
    int64_t asleep = 0;                // how long the device has slept between frames

    void Add(int64_t time) { times[size_t(count++) % times.size()] = time; }
};

class FrameTimer {
public:
    FrameTimer();

    // Frames a second at most; a display that is waited for may make it fewer. 0: as many as can be.
    int targetFrameRate = 60;

    // Waits until the next frame is due. Gives the seconds since the last one, also those that the device
    // slept.
    double Next();

private:
    void Wait(int64_t period);

    int64_t last, lastAwake;  // nanoseconds, with and without sleep
    int64_t lastWorked;       // the main thread's own time
    int64_t due;              // when the next frame should start
};

}
