/*
 * Turns each delayed call into a small routine that waits, then calls back.
 */
#include "src/shared/core/Singleton.h"

namespace Brastel {

namespace {

// Both parameters are taken by value, so the routine holds them itself while it waits.
template <class Wait>
Routine CallAfter(Wait wait, std::function<void()> callback) {
    co_await wait;
    callback();
}

}

void DeferredCalls::CallAfterDelay(float seconds, std::function<void()> callback) {
    Run(CallAfter(RealSeconds(seconds), std::move(callback)));
}
void DeferredCalls::CallNextFrame(std::function<void()> callback) {
    Run(CallAfter(NextFrame(), std::move(callback)));
}
void DeferredCalls::CallAtEndOfFrame(std::function<void()> callback) {
    Run(CallAfter(EndOfFrame(), std::move(callback)));
}

}
