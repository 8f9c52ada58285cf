// Tells when a stage of the match in the current context is over: by the server's word, or by the own clock,
// whose last seconds can be heard.
#pragma once

#include <memory>

#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class StageClock final {
public:
    static constexpr int END_COUNTDOWN_SECONDS = 10;

    // Once a frame while the stage goes on. The server's clock is `timerOffset` seconds ahead.
    bool IsOver(float timerOffset, const std::shared_ptr<const AudioPreset>& tick);
    void Reset() { *this = {}; }

private:
    void CountDown(int64_t remainingMillis, const std::shared_ptr<const AudioPreset>& tick);

    double endTime = 0;   // real time at which the stage ends by the own clock
    int lastSecond = -1;  // that was heard
};

}
