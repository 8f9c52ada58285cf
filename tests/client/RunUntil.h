// Waits, with a timeout, for what other threads do.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/object/Runtime.h"

namespace Brastel {

// Whether the condition came true within some seconds.
inline bool RunUntil(Runtime& runtime, const std::function<bool()>& condition) {
    for (int frame = 0; frame < 5000 && !condition(); ++frame) {
        runtime.RunFrame(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
}

}
