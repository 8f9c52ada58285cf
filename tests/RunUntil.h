// Waits, with a timeout, for what other threads do.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/object/Runtime.h"

namespace Brastel {

// Runs frames of so many seconds until the condition holds; false when it doesn't within some minutes. About
// one is run a millisecond: with longer frames the game's clock is faster than the one on the wall.
inline bool RunUntil(Runtime& runtime, const std::function<bool()>& condition, double frame = 0.01) {
    const auto latest = std::chrono::steady_clock::now() + std::chrono::minutes(3);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > latest) return false;
        runtime.RunFrame(frame);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

}
