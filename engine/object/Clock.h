// The times that a frame and a fixed step go by.
#pragma once

#include <cstdint>

namespace Brastel {

// The fixed step of the simulation at normal speed.
inline constexpr float FIXED_STEP = 0.016666668f;

struct Clock {
    double realTime = 0;                // seconds since the start; never goes back, ignores scale and pauses
    double time = 0;                    // scaled seconds since the start
    float deltaTime = 0;                // of this frame, scaled
    float unscaledDeltaTime = 0;        // of this frame
    float fixedDeltaTime = FIXED_STEP;  // length of one fixed step; read it anew in each
    float stepFraction = 0;             // how far this frame lies behind the last fixed step, in steps: 0..1
    float timeScale = 1;
    int64_t frame = 0;

    // Scales time; at 0, below 0 or NaN no fixed steps run and scaled time stands still, frames go on.
    // The step becomes the smaller of scale × FIXED_STEP and FIXED_STEP, and never 0.
    void SetTimeScale(float scale);
};

}
