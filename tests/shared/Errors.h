// Tests that something fails, and what the player would be told.
#pragma once

#include <gtest/gtest.h>

#include <string>

namespace Brastel {

template <class Failure, class Work>
void ExpectFailure(Work&& work, const std::string& message) {
    try {
        work();
        ADD_FAILURE() << "no error: " << message;
    } catch (const Failure& error) {
        EXPECT_EQ(error.what(), message);
    }
}

}
