// Fingers on the screen, as the game sees them step by step.
#include "src/client/render/GameCamera.h"
#include "src/client/render/GameInput.h"

#include "engine/draw/Display.h"
#include "engine/widgets/StyledBox.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class GameInputTest : public InterfaceFixture {
protected:
    // The width is odd on purpose: its exact middle is 540.5, while the halves meet at 540.
    GameInputTest() { Display::SetSize({1081, 720}); }

    // The order matters. Frame lets the interface see the finger first, and ProcessInput then
    // takes what no button has claimed.
    void Touch(TouchPhase phase, Vector2 position, int finger = 1) {
        input.FeedTouch(finger, phase, position);
        Frame();
        reader->ProcessInput();
    }
    // Made after the fixture's runtime, which it needs, and before state, which refers into it.
    GameInput* reader = runtime.AddScene("game").Add()->Add<GameInput>();
    const GameInputState& state = reader->State;
};

TEST_F(GameInputTest, TwoFingersAreFollowedFromPressToRelease) {
    using enum GameInputTouchState;
    Touch(TouchPhase::BEGAN, {100, 100});
    EXPECT_TRUE(state.jump);
    EXPECT_EQ(state.touch.state, DOWN);
    EXPECT_EQ(state.direction, 0) << "only where the level allows it";
    Touch(TouchPhase::BEGAN, {900, 100}, 2);
    // The first finger sent nothing in this step; DOWN lasts for a single step and turns into HELD
    // by itself.
    EXPECT_EQ(state.touch.state, HELD);
    EXPECT_EQ(state.secondaryTouch.state, DOWN);
    Touch(TouchPhase::ENDED, {100, 100});
    EXPECT_EQ(state.touch.state, RELEASED);
    EXPECT_TRUE(state.jump) << "the second finger still holds";
    Touch(TouchPhase::ENDED, {900, 100}, 2);
    // RELEASED lasts one step as well. The second finger stays the secondary touch to its end and
    // doesn't move up into the free place.
    EXPECT_EQ(state.touch.state, NONE);
    EXPECT_EQ(state.secondaryTouch.state, RELEASED);
    EXPECT_FALSE(state.jump);
}

TEST_F(GameInputTest, TheSideIsThatOfTheHalfThatIsTouched) {
    // Allows directions; without it the direction stays 0, as in the test above.
    reader->Initialize(true);
    Touch(TouchPhase::BEGAN, {539.9f, 100});
    EXPECT_EQ(state.direction, -1);
    // Left of the exact middle of 540.5, yet already on the right half, which begins at 540.
    // Moving the finger is enough to change the side.
    Touch(TouchPhase::MOVED, {540.2f, 100});
    EXPECT_EQ(state.direction, 1);
}

TEST_F(GameInputTest, AButtonUnderTheFingerKeepsItUntilTheFingerSlidesOff) {
    AddElement({0, 0, 200, 200})->Add<StyledBox>();
    // Lays out the box before the finger comes, so that there is something under it.
    Frame();
    Touch(TouchPhase::BEGAN, {100, 100});
    EXPECT_FALSE(state.jump);
    Touch(TouchPhase::MOVED, {400, 100});
    // For the game the touch begins here, although the finger has been down for a step already.
    EXPECT_EQ(state.touch.state, GameInputTouchState::DOWN);
    Touch(TouchPhase::MOVED, {100, 100});
    EXPECT_EQ(state.touch.state, GameInputTouchState::HELD) << "what was taken stays taken";
}

}
