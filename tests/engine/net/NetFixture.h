// Runs frames until something on the network has happened.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "engine/object/Runtime.h"

namespace Brastel {

class NetFixture : public testing::Test {
protected:
    // Frames until it holds; the test fails when that takes forever.
    void RunUntil(const std::function<bool()>& condition) {
        for (int n = 0; n < 10000; ++n) {
            runtime.RunFrame(0.001);
            if (condition()) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ADD_FAILURE() << "nothing happens";
    }

    Runtime runtime;
};

}
