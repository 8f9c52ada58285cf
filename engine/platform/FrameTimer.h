// Paces the frames of the main loop and measures the real time between them.
#pragma once

#include <cstdint>

namespace Brastel {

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
    int64_t due;              // when the next frame should start
};

}
