// What tests of loading share: an alert that can be read and answered, and patience.
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "engine/object/Runtime.h"
#include "src/ui/AlertController.h"

namespace Brastel {

struct ReadableAlert : AlertController {
    std::string said;
    std::vector<AlertButton> buttons;

    void Open(const std::string& text, const std::string&, std::vector<AlertButton> newButtons) override {
        said = text;
        buttons = std::move(newButtons);
    }
};

// Content and the web are read by other threads. Whether the condition came true within some seconds.
inline bool RunUntil(Runtime& runtime, const std::function<bool()>& condition) {
    for (int frame = 0; frame < 5000 && !condition(); ++frame) {
        runtime.RunFrame(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
}

}
