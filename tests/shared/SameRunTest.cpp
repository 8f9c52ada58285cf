// Runs on a level that leaves nothing to chance, some of them copied from others.
#include "src/shared/replay/SameRun.h"

#include <gtest/gtest.h>

#include "src/shared/replay/BaseGameStates.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

namespace {

// A finished run: the bytes of its file and the time in milliseconds that the game showed at its
// end.
struct Recorded {
    Bytes replay;
    int64_t time = 0;
};

// Presses whenever the runner has stood on the ground for some steps.
Recorded Play(
    Course& course, int64_t seed, int pause,
    const std::function<void(CharacterEntity&, bool& press)>& change = {}) {
    Game& game = *course.game;
    game.ResetState(true);
    const BaseGameStates bases(game);
    game.SetRandomSeed(seed);
    game.ProcessLevelStartScriptActivations();
    Replay replay(game);
    replay.StartRecord(Replay::VERSION);
    replay.RecordFrame(0, bases.baseGameState);
    for (int standing = 0; game.logicState < GameLogicState::ENDED;) {
        // Counts the steps in a row on the ground and starts again at 0 in the air. With a pause
        // of 2 the press comes at the third step after landing.
        standing = course.character->onGround ? standing + 1 : 0;
        bool press = standing > pause;
        // Has the last word on the press, as it is called after the rule above and before the
        // input is set.
        if (change) change(*course.character, press);
        game.inputState.jump = press;
        game.Step(Game::FIXED_STEP, false);
        replay.RecordFrame(replay.Duration + double(Game::FIXED_STEP), bases.baseGameState);
    }
    return {replay.EndRecord(), game.GetTimeMillis()};
}

}

TEST(SameRun, IsKnownWhateverWasChangedWithoutAnEffect) {
    Course course{{std::string(120, ' '), "C" + std::string(118, ' ') + "F", std::string(120, '#')}};
    const Recorded first = Play(course, 1, 2);
    // The times are compared too, since a change without an effect must not move the finish by a
    // millisecond.
    const auto isSame = [&](const Recorded& other) {
        return other.time == first.time && AreSameRun(first.replay, other.replay, first.time);
    };
    EXPECT_TRUE(isSame(Play(course, 2, 2)));
    EXPECT_TRUE(isSame(Play(course, 3, 2, [](CharacterEntity& character, bool& press) {
        press |= !character.onGround && character.velocity.y < -10;
    }))) << "presses in mid-air";
    // Somebody who now and then jumps a step later.
    const auto playWithWaits = [&](int every) {
        return Play(course, 4, 2, [=, jumps = 0](CharacterEntity&, bool& press) mutable {
            // Drops every n-th press; standing goes on counting, so the press follows one step
            // later and is counted again. With 2, press 1 is kept, 2 is dropped, 3 makes that jump
            // a step late, 4 is dropped: each jump but the first is late. With 9, only one in a
            // while is.
            if (press && ++jumps % every == 0) press = false;
        });
    };
    const Recorded copy = playWithWaits(9), other = playWithWaits(2);
    EXPECT_GT(copy.time, first.time);
    EXPECT_TRUE(AreSameRun(first.replay, copy.replay, first.time));
    // The time belongs to the run given first, so it changes with the order.
    EXPECT_TRUE(AreSameRun(copy.replay, first.replay, copy.time));
    EXPECT_FALSE(AreSameRun(first.replay, other.replay, first.time));
    EXPECT_FALSE(AreSameRun(first.replay, first.replay, 1250)) << "eight presses may be chance";
    EXPECT_EQ(GetRecordedFinish(first.replay), first.time);
    // The first 3000 bytes end before the finish, which gives 0, and such a piece isn't the same
    // run as anything.
    EXPECT_EQ(GetRecordedFinish(Bytes(first.replay.begin(), first.replay.begin() + 3000)), 0);
    EXPECT_FALSE(
        AreSameRun(first.replay, Bytes(first.replay.begin(), first.replay.begin() + 3000), first.time));
}

TEST(SameRun, IsNoneWherePressesHaveNoEffect) {
    // There is no ground here, so nothing can be jumped from and gravity alone takes the runner
    // down to the finish.
    Course fall(
        {"C", "", "", "", "", "", "", "", "", "", "", "", "", "", std::string(18, ' ') + "F"}, {},
        [](LevelData& level) { level.gravity = {0, -2}; });
    const auto tap = [&](int64_t seed, int every) {
        return Play(fall, seed, 0, [=, steps = 0](CharacterEntity&, bool& press) mutable {
            press = steps++ % every == 0;
        });
    };
    const Recorded one = tap(1, 4), other = tap(2, 6), copy = tap(3, 4);
    // Presses at every fourth and every sixth step lead to the same time, so an equal time proves
    // nothing on this level. Only equal presses do.
    EXPECT_EQ(one.time, other.time);
    EXPECT_FALSE(AreSameRun(one.replay, other.replay, one.time)) << "everybody takes this way";
    EXPECT_TRUE(AreSameRun(one.replay, copy.replay, one.time));
}

}
