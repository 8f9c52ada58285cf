/*
 * Measures the time of every frame and writes a summary twice a second. Update feeds the counter,
 * Refresh reads it in an endless routine, and OnEnable empties it first so that old times don't
 * count.
 */
#include "src/client/ui/widgets/PerformanceLabel.h"

#include "engine/data/NumberText.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Device.h"
#include "src/client/ui/debug/DrawStats.h"

namespace Brastel {

REGISTER_COMPONENT(PerformanceLabel)

static std::string GetFpsValue(float frameTime) {
    // A frame of 0.02 seconds gives 50.0; zero, as before the first frame, gives 0 instead of a
    // division by zero.
    return FormatNumber(frameTime == 0 ? 0 : 1 / frameTime, "0.0");
}

void PerformanceLabel::OnEnable() {
    frameTimeCounter.Reset();
    Run(Refresh());
}

void PerformanceLabel::Update() {
    if (Input::Current().WentDown(Key::F9)) frameTimeCounter.Reset();
    frameTimeCounter.Add(GetClock().unscaledDeltaTime);
}

Routine PerformanceLabel::Refresh() {
    for (;;) {
        const Counter& times = frameTimeCounter;
        // Minimum and maximum change places: the longest frame is the lowest rate, so 0.05 seconds
        // at most means a minimum of 20.0.
        std::string text = "Fps: " + GetFpsValue(times.last) + " min: " + GetFpsValue(times.max) +
                           " max: " + GetFpsValue(times.min) + " avg: " + GetFpsValue(times.GetAverage()) +
                           " Mem: " + std::to_string(Device::UsedMemory() >> 20);
        if (showDrawStats) text += "\n" + DrawStats();
        label->SetText(text);
        co_await RealSeconds(0.5);
    }
}

}
