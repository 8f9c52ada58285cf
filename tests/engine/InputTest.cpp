/*
 * Feeds touches, mouse and keys by hand and compares what frames and fixed steps get to see of
 * them. Steps runs one frame and returns what StepReader noted during it, clearing the note for
 * the next call. Frames and fixed steps see phases at their own pace: a frame may already show a
 * touch as ended that no step has seen begin.
 */
#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/object/Object.h"
#include "engine/object/Runtime.h"

namespace Brastel {

// Writes down the touches that every fixed step sees.
struct StepReader : Component {
    std::string seen;
    void FixedUpdate() override {
        for (const Touch& touch : Input::Current().Touches()) {
            // The phase picks its letter: began, moved, stationary, ended or cancelled.
            seen += std::to_string(touch.finger) + "bmsec"[size_t(touch.phase)];
        }
        // Closes each step, even one without touches, so "3e0s|0s|" is two steps and "" is none.
        seen += '|';
    }
};

class InputTest : public testing::Test {
protected:
    std::string Steps(double seconds) {
        runtime.RunFrame(seconds);
        return std::exchange(reader->seen, "");
    }

    // Stays ahead of reader, whose initializer already uses it.
    Runtime runtime;
    Input& input = Input::Current();
    StepReader* reader = runtime.AddScene("test").Add()->Add<StepReader>();
};

TEST_F(InputTest, EveryTouchReachesAFixedStepHoweverShortItWas) {
    constexpr double STEP = 0.0167;
    input.FeedTouch(3, TouchPhase::BEGAN, {1, 1});
    input.FeedTouch(3, TouchPhase::ENDED, {2, 2});
    input.FeedTouch(0, TouchPhase::BEGAN, {5, 5});
    EXPECT_EQ(Steps(0.001), "");  // no step ran
    EXPECT_EQ(input.Touches().size(), 2u);
    EXPECT_EQ(Steps(0.001), "");
    EXPECT_EQ(input.Touches()[0].phase, TouchPhase::ENDED);  // who reads frames has seen it already
    EXPECT_EQ(Steps(STEP), "3b0b|");
    EXPECT_EQ(Steps(2 * STEP), "3e0s|0s|");
    input.FeedTouch(0, TouchPhase::MOVED, {6, 5});
    EXPECT_EQ(Steps(STEP), "0m|");

    // What happens while no steps run is over when they run again.
    GetClock().SetTimeScale(0);
    input.FeedTouch(1, TouchPhase::BEGAN, {1, 1});
    Steps(STEP);
    EXPECT_EQ(input.Touches().back().phase, TouchPhase::BEGAN);
    input.FeedTouch(1, TouchPhase::ENDED, {1, 1});
    Steps(STEP);
    Steps(STEP);
    GetClock().SetTimeScale(1);
    EXPECT_EQ(Steps(STEP), "0s|");
    input.FeedFocusLost();
    EXPECT_EQ(Steps(STEP), "0c|");
    EXPECT_EQ(Steps(STEP), "|");
}

TEST_F(InputTest, MouseAndSpaceBarCountAsFingers) {
    // The left button and the space bar each make a touch, the right button doesn't, and the
    // repeated key press adds no third.
    input.FeedMouse(MouseButton::LEFT, true, {10, 20});
    input.FeedMouse(MouseButton::RIGHT, true, {10, 20});
    input.FeedKey(Key::SPACE, true);
    input.FeedKey(Key::SPACE, true);  // repeated by the system
    runtime.RunFrame(0);
    ASSERT_EQ(input.Touches().size(), 2u);
    EXPECT_EQ(input.Touches()[0].position, Vector2(10, 20));
    EXPECT_TRUE(input.WentDown(MouseButton::RIGHT) && input.WentDown(Key::SPACE));
    runtime.RunFrame(0);
    EXPECT_TRUE(!input.WentDown(Key::SPACE) && input.IsHeld(Key::SPACE));
    input.FeedKey(Key::SPACE, false);
    input.FeedMouse(MouseButton::LEFT, false, {10, 20});
    // The first frame still shows the touches as ended, the second drops them.
    runtime.RunFrame(0);
    runtime.RunFrame(0);
    EXPECT_TRUE(input.Touches().empty());

    // While text is typed, the space bar belongs to the text and makes no touch.
    input.StartTyping({});
    input.FeedKey(Key::SPACE, true);
    runtime.RunFrame(0);
    EXPECT_TRUE(input.Touches().empty());
}

}
