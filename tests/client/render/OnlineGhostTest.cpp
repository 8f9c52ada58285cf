// Other players as they are shown: smoothly, whatever the net does.
#include "src/client/render/OnlineGhost.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "src/client/local/LocalData.h"
#include "tests/TemporaryFolders.h"
#include "tests/shared/Errors.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

// Drives one ghost by hand: Write puts snapshots into the buffer, TakeFrame cuts them off as a
// frame, AddSnapshots reads that frame, and Step moves the ghost on by one fixed step. Snapshots
// are written against base and read against it, so both sides need the same state.
class OnlineGhostTest : public testing::Test {
protected:
    static constexpr double INTERVAL = 0.05;

    OnlineGhostTest() {
        LocalData::Load();
        course.character->SaveState(base);
        Object* made = course.game->characterPrefab->Instantiate(*course.game->entityContainer);
        ghost.character = made->Get<CharacterEntity>();
        ghost.characterView = made->Get<CharacterEntityView>();
        ghost.character->displayName = "Mira";
        ghost.character->Initialize(*course.game);
        ghost.characterView->Initialize();
        // The ghost starts hidden, so a test can see that the first interpolated step switches it
        // on.
        made->SetActive(false);
    }

    // At x = 10 for each second, and at the start at 0.
    void Write(double time, GameLogicState state = GameLogicState::PLAYING) {
        OnlineSnapshot snapshot;
        snapshot.time = time;
        snapshot.gameLogicState = state;
        course.character->SaveState(snapshot.characterEntityState);
        // While playing, x depends on the time alone, so a test can read the shown time off it:
        // 1.05 s is x = 10.5.
        snapshot.characterEntityState.pos = {state == GameLogicState::STARTING ? 0 : float(time) * 10, 3};
        snapshot.Write(writer, base);
    }
    // As it arrives: after a byte for the kind of frame, and one for the player.
    std::shared_ptr<const Bytes> TakeFrame() {
        writer.Flush();
        // The frame is a copy, so the buffer can be cleared and filled again while a reader or a
        // bot's run still uses the frame.
        auto frame = std::make_shared<Bytes>(buffer.begin(), buffer.begin() + long(writer.GetLength()));
        writer.Clear();
        return frame;
    }
    GameStateReader ReaderOf(const Bytes& frame) {
        GameStateReader reader(frame);
        reader.SetLength(frame.size());
        return reader;
    }
    // Puts the given times into one frame, as a bundle would come, not into one frame for each.
    void Receive(std::initializer_list<double> times, GameLogicState state = GameLogicState::PLAYING) {
        for (double time : times) Write(time, state);
        const auto frame = TakeFrame();
        GameStateReader reader = ReaderOf(*frame);
        ghost.AddSnapshots(reader, base, Replay::VERSION);
    }
    // False while there is nothing to show.
    bool Step() {
        if (!ghost.CanInterpolate()) return false;
        ghost.Interpolate(Game::FIXED_STEP);
        return true;
    }
    float X() const { return ghost.character->pos.x; }

    TemporaryFolders folders;
    Course course{{"    ", "C   ", "####"}};
    CharacterEntityState base;
    std::array<uint8_t, 8192> buffer{};
    GameStateWriter writer{buffer};
    OnlineGhost ghost;
};

TEST_F(OnlineGhostTest, PlaysSmoothlyBehindWhatArrives) {
    Receive({1, 1.05});
    // Two snapshots are not enough to begin with, so the ghost stays hidden until the third, at
    // 1.1, is there.
    EXPECT_FALSE(Step());
    EXPECT_FALSE(ghost.character->object->IsActive());
    Receive({1.1});
    ASSERT_TRUE(Step());
    EXPECT_TRUE(ghost.character->object->IsActive());
    // The first step shows the oldest snapshot, time 1 at x = 10, and moves the clock on
    // afterwards. The second step therefore shows 1/60 s later, at 10 + 10/60.
    EXPECT_FLOAT_EQ(X(), 10);
    ASSERT_TRUE(Step());
    EXPECT_NEAR(X(), 10 + 10 / 60.0, 1e-4);
    EXPECT_EQ(ghost.gameLogicState, GameLogicState::PLAYING);

    // With the last two the clock runs slower, then it waits. After a gap it goes on at the oldest of three.
    for (int n = 0; n < 2; ++n) Step();
    // Four steps have brought the clock to about 1 + 4/60 = 1.067, past the snapshot at 1.05.
    // Nothing waits behind the one at 1.1, so the next step gets nine tenths of the usual time.
    const double before = ghost.interpolationTime;
    Step();
    EXPECT_NEAR(ghost.interpolationTime - before, 0.9 / 60, 1e-6);
    while (Step()) {
    }
    EXPECT_FALSE(ghost.interpolationEnabled);
    Receive({3, 3.05});
    // Once it has run dry the ghost needs three snapshots again, just as at the beginning. It then
    // starts at 3 and does not glide there from 1.1.
    EXPECT_FALSE(Step());
    Receive({3.1});
    EXPECT_TRUE(Step());
    EXPECT_FLOAT_EQ(X(), 30);
}

// A bundle comes each second, 200 ms late, and one in twenty has to be sent again.
TEST_F(OnlineGhostTest, NeverLeapsOnABadLine) {
    // A negative last means that nothing has been shown yet. The first x is 0, so the test for
    // last >= 0 leaves out the wait before the start.
    float last = -1, longestStep = 0;
    int pauses = 0, bundle = 0;
    for (int step = 0; step < 60 * 60; ++step) {
        const double late = bundle % 20 == 7 ? 0.6 : 0.2;
        // Bundle 0 holds the times 0 to 0.95 and arrives at 1.15 s. Bundle 7 would be due at 8.15
        // s but comes at 8.55 s, and so do 27 and 47 come 0.4 s later than usual.
        if (step / 60.0 >= bundle + 0.95 + late) {
            for (int n = 0; n < 20; ++n) Write(bundle + n * INTERVAL);
            ++bundle;
            const auto frame = TakeFrame();
            GameStateReader reader = ReaderOf(*frame);
            ghost.AddSnapshots(reader, base, Replay::VERSION);
        }
        if (!Step()) {
            pauses += last >= 0;
            continue;
        }
        if (last >= 0) longestStep = std::max(longestStep, X() - last);
        last = X();
    }
    EXPECT_GT(last, 10 * 57);
    EXPECT_LE(longestStep, 10 / 60.0 + 1e-3);
    // A late bundle takes 24 steps longer. Three of them would cost 72 if each stopped the ghost
    // for that long, so the delay gained at one pause has to be kept for the next.
    EXPECT_LT(pauses, 35) << "steps: until it is as far behind as the line needs";
}

TEST_F(OnlineGhostTest, DropsTheOldestWhenTooMuchArrives) {
    for (int n = 0; n < 45; ++n) Receive({n * INTERVAL});
    // Of 45 snapshots the first five are dropped, which leaves the one at 5 * 0.05 = 0.25 as the
    // oldest.
    EXPECT_EQ(ghost.snapshots.CurrentSize, OnlineGhost::MAX_SNAPSHOTS);
    ASSERT_TRUE(Step());
    EXPECT_NEAR(ghost.snapshots[0].time, 5 * INTERVAL, 1e-9);
    for (int n = 45; n < 50; ++n) Receive({n * INTERVAL});
    // Five more push out the snapshots up to 0.45. The clock was still near 0.25 and has to jump
    // to the new oldest, or it would stand before everything that is left to interpolate.
    EXPECT_NEAR(ghost.interpolationTime, 10 * INTERVAL, 1e-9);
}

TEST_F(OnlineGhostTest, FollowsARestartWithoutSlidingBack) {
    ghost.lastRunTime = 5;
    Receive({1, 1.05});
    Receive({1.1, 1.15, 1.2}, GameLogicState::STARTING);
    while (ghost.gameLogicState != GameLogicState::STARTING) {
        ASSERT_TRUE(Step());
        // The runner is at 10.5 at 1.05 and at 0 at 1.1. Plain interpolation would show 5.25
        // halfway, so each x between 0 and 10 counts as sliding back.
        EXPECT_TRUE(X() >= 10 || X() == 0) << X();
        // The run was joined in its middle, so its time becomes known in the very step that shows
        // the start.
        EXPECT_EQ(ghost.IsTimeKnown(), ghost.gameLogicState == GameLogicState::STARTING);
    }
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(ghost.lastRunTime, 0);
}

TEST_F(OnlineGhostTest, KnowsNoTimeOfARunThatBeganUnheard) {
    const auto show = [&](std::initializer_list<double> times, GameLogicState state, int64_t randomSeed) {
        Receive(times, state);
        for (int n = 0; n < ghost.snapshots.CurrentSize; ++n) {
            auto& details = ghost.snapshots[n].details;
            // Snapshots left from an earlier call have their details already and keep their seed;
            // just the new ones get this one.
            if (!details) details.emplace().randomSeed = randomSeed;
        }
        while (Step()) continue;
    };
    show({1, 1.05, 1.1}, GameLogicState::STARTING, 1);
    show({1.15, 1.2, 1.25}, GameLogicState::PLAYING, 1);
    EXPECT_TRUE(ghost.IsTimeKnown());
    // The new seed tells of another run, and no snapshot of its start has come. The time known
    // from the run before must not be carried over.
    show({30, 30.05, 30.1, 30.15}, GameLogicState::PLAYING, 2);
    EXPECT_FALSE(ghost.IsTimeKnown());
}

TEST_F(OnlineGhostTest, ShowsTheFinishSlowly) {
    Receive({1, 1.05, 1.1}, GameLogicState::ENDING);
    ASSERT_TRUE(Step());
    // While the state is ENDING the clock runs at a fifth of its speed: 0.2/60 s for a step of
    // 1/60 s.
    EXPECT_NEAR(ghost.interpolationTime - 1, 0.2 / 60, 1e-6);
}

TEST_F(OnlineGhostTest, ReadsABotsRunAsItIsShown) {
    writer.Write(uint8_t(1));
    writer.Write(uint8_t(7));
    OnlineSnapshot::WriteHead(writer);
    for (int n = 0; n < 100; ++n) Write(n * INTERVAL);
    auto frame = TakeFrame();
    auto add = [&](const std::shared_ptr<const Bytes>& bytes) {
        GameStateReader reader = ReaderOf(*bytes);
        // Skips the two bytes for kind and player, since AddBotRun expects the reader at the head.
        // It also takes the shared bytes, from which ReadBotRun goes on reading in later steps.
        reader.ReadShort();
        ghost.AddBotRun(reader, bytes, base);
    };
    Receive({50, 51, 52});
    add(frame);
    // A bot's run replaces what was received before, so the snapshots at 50 to 52 are gone.
    EXPECT_EQ(ghost.snapshots.CurrentSize, 0);
    float farthest = 0;
    for (int n = 0; n < 400; ++n) {
        ghost.ReadBotRun();
        // The run is read bit by bit: no more than three snapshots lie ready, although the frame
        // holds 100.
        EXPECT_LE(ghost.AvailableSnapshots(), 3);
        if (Step()) farthest = X();
    }
    // The last snapshot is at 99 * 0.05 = 4.95 s, so x = 49.5. That takes about 297 steps at full
    // speed, and 400 leave room for the slower end.
    EXPECT_NEAR(farthest, 99 * INTERVAL * 10, 0.5);

    auto damaged = std::make_shared<Bytes>(*frame);
    // Two bytes precede the head, so its magic number lies at 2 to 5 and its version at 6.
    damaged->at(5) = '!';
    ExpectFailure<InvalidDataError>([&] { add(damaged); }, "Invalid magic number VEK!");
    *damaged = *frame;
    damaged->at(6) = 2;
    ExpectFailure<InvalidDataError>([&] { add(damaged); }, "Unsupported version 2");
    ghost.ReadBotRun();  // there is none any more
    *damaged = *frame;
    constexpr std::array<uint8_t, 4> CHECK{0x78, 0x56, 0x34, 0x12};
    *std::ranges::search(*damaged, CHECK).begin() = 0;
    // The head is whole, so the run is accepted; the damage is noticed when ReadBotRun gets to it.
    // After that error the next call must do nothing instead of throwing again.
    add(damaged);
    EXPECT_THROW(while (ghost.AvailableSnapshots() < 3) ghost.ReadBotRun(), Error);
    ghost.ReadBotRun();
}

TEST_F(OnlineGhostTest, RefusesWhatWouldBreakTheGame) {
    OnlineSnapshot snapshot;
    course.character->SaveState(snapshot.characterEntityState);
    for (int field = 0; field < 3; ++field) {
        OnlineSnapshot bad;
        course.character->SaveState(bad.characterEntityState);
        constexpr float INFINITE = std::numeric_limits<float>::infinity();
        if (field == 0) bad.time = double(INFINITE);
        if (field == 1) bad.characterEntityState.pos.x = std::numeric_limits<float>::quiet_NaN();
        if (field == 2) bad.characterEntityState.rotation = INFINITE;
        bad.Write(writer, base);
        const auto frame = TakeFrame();
        GameStateReader reader = ReaderOf(*frame);
        // Each frame has one bad value, and the whole snapshot has to be refused before it is
        // stored. A NaN compares false with any number, so a plain range check could let it
        // through.
        EXPECT_THROW(ghost.AddSnapshots(reader, base, Replay::VERSION), InvalidDataError) << field;
    }
    EXPECT_EQ(ghost.snapshots.CurrentSize, 0);
}

TEST_F(OnlineGhostTest, HearsTheDetailsOfItsSnapshots) {
    Receive({1, 1.05, 1.1});
    const GameInputState press{true, -1, {0, GameInputTouchState::DOWN, {640, 300}, {3, 4}}, {}};
    // Details find their snapshot by its time: 1.05 belongs to the second, and 9 belongs to none,
    // so it must not end up at a neighbour.
    const std::vector<OnlineSnapshot::Details> told{{1.05, press, {0, 75}, -7}, {9, {}, {0, 75}, -7}};
    OnlineSnapshot::WriteDetails(writer, told);
    const auto frame = TakeFrame();
    GameStateReader reader = ReaderOf(*frame);
    ghost.AddDetails(reader);
    EXPECT_FALSE(ghost.snapshots[0].details || ghost.snapshots[2].details);
    const OnlineSnapshot::Details& details = ghost.snapshots[1].details.value();
    EXPECT_EQ(details.randomSeed, -7);
    EXPECT_EQ(details.gravity, Vector2(0, 75));
    EXPECT_TRUE(details.input.jump);
    EXPECT_EQ(details.input.touch.worldPosition, Vector2(3, 4));

    // A frame cut short at any of these lengths, even at 0, has to end in an error, not in details
    // that are half read.
    for (size_t length = 0; length < frame->size(); length += 4) {
        GameStateReader cut = ReaderOf(*frame);
        cut.SetLength(length);
        EXPECT_THROW(ghost.AddDetails(cut), Error) << length;
    }
}

TEST_F(OnlineGhostTest, StepsAsideForTheOwnCharacter) {
    LocalData::Instance().settings.game.disableGhostNamesInProximity = true;
    Receive({1, 1.05, 1.1});
    Step();
    Object& body = *ghost.character->object->FindInTree("containerGo");
    Object& name = *ghost.character->object->FindInTree("nameLabel");
    // The limit lies between 1.9 and 2.1 units: at 1.9 body and name vanish in the same call,
    // while at 2.1 they come back after a delay.
    course.character->pos = ghost.character->pos + Vector2(1.9f, 0);
    ghost.CheckProximity(*course.character, Game::FIXED_STEP);
    EXPECT_FALSE(body.IsActive() || name.IsActive());
    course.character->pos = ghost.character->pos + Vector2(2.1f, 0);
    int steps = 0;
    for (; !body.IsActive() && steps < 100; ++steps) {
        ghost.CheckProximity(*course.character, Game::FIXED_STEP);
    }
    // The tolerance of 0.035 s is about two steps. The bound of 100 in the loop ends the test if
    // the body never comes back.
    EXPECT_NEAR(float(steps) * Game::FIXED_STEP, OnlineGhost::PROXIMITY_REAPPEAR_DELAY, 0.035);
    EXPECT_TRUE(name.IsActive());
}

}
