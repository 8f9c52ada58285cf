// Runs frames until something on the network has happened.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/object/Runtime.h"
#include "tests/RunUntil.h"

namespace Brastel {

class NetFixture : public testing::Test {
protected:
    void RunUntil(const std::function<bool()>& condition) {
        runtime.RunFrame(0.001);
        EXPECT_TRUE(Brastel::RunUntil(runtime, condition, 0.001));
    }

    Runtime runtime;
};

}
