// Runs that somebody has tampered with.
#include "src/shared/replay/ReplayValidator.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/replay/GameSerializer.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

namespace {

// Leaves the game reset. The bases belong to the level as it is before the first step, so they are
// taken before a run and not after it.
BaseGameStates BasesOf(Game& game) {
    game.ResetState(true);
    return BaseGameStates(game);
}

Bytes Record(
    Game& game, const BaseGameStates& bases, GameLogicState end = GameLogicState::ENDED,
    const std::function<void()>& actBetweenSteps = [] {}) {
    // Reset, seed, start scripts, then frame 0: a run has to begin in this order to be repeatable
    // from its seed and inputs. The game is left as the run ended, and callers take the claimed
    // time from it.
    game.ResetState(true);
    game.SetRandomSeed(3);
    game.ProcessLevelStartScriptActivations();
    Replay replay(game);
    replay.StartRecord(Replay::VERSION);
    replay.RecordFrame(0, bases.baseGameState);
    // The states are ordered, so ENDING as the end stops with the step that reaches the finish,
    // and ENDED records on until the game is over.
    while (game.logicState < end) {
        // Runs before the input is set and the step is made, so its effect first shows in the
        // frame recorded after that step.
        actBetweenSteps();
        // The button is held for 8 frames and released for 8: down in frames 0 to 7, up in 8 to
        // 15, down again from 16.
        game.inputState.jump = game.frame / 8 % 2 == 0;
        game.Step(Game::FIXED_STEP, false);
        replay.RecordFrame(replay.Duration + double(Game::FIXED_STEP), bases.baseGameState);
    }
    return replay.EndRecord();
}

}

TEST(HonestRun, MayBeEndedByAScriptSomeTimeAfterATrigger) {
    const auto addScript = [](LevelData& level) {
        auto script = std::make_shared<GameScript>();
        // The trigger only starts the script. The finish comes 20 frames later, when the runner is
        // already past it, so the validator has to run scripts as well to arrive at the same time.
        script->actions = {Create(GameScriptActionType::WAIT_FRAMES), Create(GameScriptActionType::FINISH)};
        script->actions.front()->SetProperty("frames", "20");
        level.scripts.Set("end", script);
    };
    // The T cells get a property that names the script "end", the key under which addScript stores
    // it. There is no F in this course, so the script is the only way to finish.
    Course course{
        {"    T      ", "C   T      ", "###########"}, {{'T', {{"activationScript", "end"}}}}, addScript};
    const Bytes file = Record(*course.game, BasesOf(*course.game));
    const int64_t time = course.game->GetTimeMillis();
    const auto result =
        ReplayValidator::Validate(course.level, "memory", std::make_shared<Bytes>(file), time);
    EXPECT_TRUE(result.Confirms(time));
}

// Whoever starts anew at the flag has recorded no more.
TEST(HonestRun, MayEndWithTheStepOfItsFinish) {
    Course course{{"           ", "C         F", "###########"}};
    // Stops at ENDING, so the frames between the finish and the end of the game are not in the
    // file. That alone must not count against the run.
    const Bytes file = Record(*course.game, BasesOf(*course.game), GameLogicState::ENDING);
    const int64_t time = course.game->GetTimeMillis();
    const auto result =
        ReplayValidator::Validate(course.level, "memory", std::make_shared<Bytes>(file), time);
    EXPECT_TRUE(result.Confirms(time));
}

// Scripts turn the runner within a step, the button of such levels between two. Recordings show no
// difference.
TEST(HonestRun, MayBeTurnedByAScriptAndByItsPlayer) {
    const auto change = [](LevelData& level) {
        level.allowDirectionChange = true;
        auto script = std::make_shared<GameScript>();
        using enum GameScriptActionType;
        // Two frames after the trigger the runner is turned to the left, and 40 frames later the
        // run is finished. Meanwhile turnBack can turn it to the right.
        script->actions = {Create(WAIT_FRAMES), Create(SET_DIRECTION), Create(WAIT_FRAMES), Create(FINISH)};
        script->actions[0]->SetProperty("frames", "2");
        script->actions[1]->SetProperty("target", "2");
        script->actions[1]->SetProperty("direction", "-1");
        script->actions[2]->SetProperty("frames", "40");
        level.scripts.Set("turn", script);
    };
    Course course{
        {"    T      ", "C   T      ", "###########"}, {{'T', {{"activationScript", "turn"}}}}, change};
    int steps = 0, turns = 0;
    const auto turnBack = [&] {
        // The order of the conditions matters: steps counts only while the runner goes left. At
        // each seventh such step it is turned, but only in the air; if it stands on the ground
        // then, the next chance is the fourteenth.
        if (course.character->direction != -1 || ++steps % 7 != 0 || course.character->onGround) return;
        course.character->SetDirection(1);
        ++turns;
    };
    const Bytes file = Record(*course.game, BasesOf(*course.game), GameLogicState::ENDED, turnBack);
    // Makes sure that the player did turn the runner, or the test would show no more than the
    // script's turn.
    EXPECT_GT(turns, 0);
    const int64_t time = course.game->GetTimeMillis();
    const auto result =
        ReplayValidator::Validate(course.level, "memory", std::make_shared<Bytes>(file), time);
    EXPECT_TRUE(result.Confirms(time)) << result.differences;
}

class TamperedRun : public testing::Test {
protected:
    // Members are built in the order of their declaration: course, bases, file, time. Record plays
    // the game to its end while file is built, and time is read from that finished game. Declared
    // before file, it would hold the time of a game not yet played.
    TamperedRun() : file(Record(*course.game, bases)), time(course.game->GetTimeMillis()) {}

    // The recording with one frame changed.
    Bytes Changed(int frame, const std::function<void(ReplaySnapshot&)>& change) {
        // The file has a header of 24 bytes, then for each frame a time, a length and as many
        // bytes of content.
        constexpr size_t HEADER_SIZE = 24, FRAME_HEADER = sizeof(double) + sizeof(int32_t);
        size_t at = HEADER_SIZE;
        int32_t size = 0;
        // Hops from length to length until at is the start of the wanted frame and size its
        // length. Nothing stops it at the end of the file, so the frame must exist.
        for (int n = 0;; ++n) {
            std::memcpy(&size, file.data() + at + sizeof(double), sizeof size);
            if (n == frame) break;
            at += FRAME_HEADER + size_t(size);
        }
        Replay replay(*course.game);
        replay.Open("memory", std::make_shared<Bytes>(file));
        ReplaySnapshot snapshot;
        // Reads from frame 0 up to the wanted one, so that the snapshot ends up holding that
        // frame.
        for (int n = 0; n <= frame; ++n) replay.ReadFrame(snapshot, bases.baseGameState);
        change(snapshot);

        std::array<uint8_t, Replay::BUFFER_SIZE> buffer;
        GameStateWriter writer(buffer);
        // Input, state and check must be written in the order in which ReadFrame expects them.
        // With a new check the frame is a well-formed one with other content, so it is left to the
        // validator to notice.
        GameSerializer::Serialize(writer, snapshot.inputState, Replay::VERSION);
        GameSerializer::Serialize(writer, snapshot.gameState, bases.baseGameState, Replay::VERSION);
        writer.WriteCheck();
        writer.Flush();
        const auto length = int32_t(writer.GetLength());
        // The new file keeps everything up to and including the time of the frame, then gets the
        // new length and content, then the rest from the end of the old frame. The content may
        // have changed its length, so it can't be overwritten in place.
        Bytes changed(file.begin(), file.begin() + long(at + sizeof(double)));
        const auto* lengthBytes = reinterpret_cast<const uint8_t*>(&length);
        changed.insert(changed.end(), lengthBytes, lengthBytes + sizeof length);
        changed.insert(changed.end(), buffer.begin(), buffer.begin() + length);
        changed.insert(changed.end(), file.begin() + long(at + FRAME_HEADER + size_t(size)), file.end());
        return changed;
    }
    ReplayValidationResult Validate(Bytes bytes, int64_t claimedTime) {
        return ReplayValidator::Validate(
            course.level, "memory", std::make_shared<Bytes>(std::move(bytes)), claimedTime);
    }

    Course course{{"           ", "C         F", "###########"}};
    const BaseGameStates bases = BasesOf(*course.game);
    const Bytes file;
    const int64_t time;
};

TEST_F(TamperedRun, IsFound) {
    EXPECT_TRUE(Validate(file, time).Confirms(time));
    // A claim that is wrong by a millisecond is one difference, and the result still names the
    // time that the run really took.
    EXPECT_EQ(Validate(file, time - 1).differences, 1);
    EXPECT_EQ(Validate(file, time - 1).time, time);

    const int frame = 80;
    const auto differences = [&](const std::function<void(CharacterEntityState&)>& change) {
        return Validate(
                   Changed(
                       frame,
                       [&](ReplaySnapshot& snapshot) {
                           // The only entity state at 0 is expected to be the character's; the
                           // cast doesn't check it.
                           change(static_cast<CharacterEntityState&>(*snapshot.gameState.entityStates.at(0)));
                       }),
                   time)
            .differences;
    };
    // Rewriting the frame without a change must yield no difference, or the cases below would
    // prove nothing.
    EXPECT_EQ(differences([](CharacterEntityState&) {}), 0);
    // Small deviations of a position are tolerated: 0.0005 passes, 1 doesn't.
    EXPECT_EQ(differences([](CharacterEntityState& state) { state.pos.x += 0.0005f; }), 0);
    EXPECT_GT(differences([](CharacterEntityState& state) { state.pos.x += 1; }), 0);
    EXPECT_GT(
        Validate(Changed(frame, [](ReplaySnapshot& snapshot) { snapshot.gameState.time -= 0.1; }), time)
            .differences,
        0);

    // One that goes on claims to end earlier, or has no end at all.
    Bytes shortened = file;
    const double duration = 1.5;
    // The duration lies at byte 16 of the header. The frames stay as they are, but by the new
    // duration the recording is over after 1.5 s, before the finish.
    std::memcpy(shortened.data() + 16, &duration, sizeof duration);
    EXPECT_TRUE(Validate(shortened, time).replayEndedBeforeFinish);
    EXPECT_FALSE(Validate(shortened, time).Confirms(time));
    // Now the frames themselves stop after a third of the file, somewhere within the run.
    shortened.resize(file.size() / 3);
    EXPECT_FALSE(Validate(shortened, time).Confirms(time));
}

// Whatever its bytes are.
TEST_F(TamperedRun, DoesNoHarm) {
    std::mt19937 random(1);
    constexpr int RUNS = 300;
    int confirmed = 0;
    for (int n = 0; n < RUNS; ++n) {
        Bytes damaged = file;
        for (uint32_t changes = 1 + random() % 3; changes > 0; --changes) {
            // Odd rounds hit any byte, even ones only the first 100, where the header and the
            // first frames are. Spread over the whole file, few changes would fall there.
            damaged.at(random() % (n % 2 ? damaged.size() : 100)) = uint8_t(random());
        }
        if (n % 5 == 0) damaged.resize(random() % damaged.size());
        confirmed += Validate(std::move(damaged), time).Confirms(time);
    }
    EXPECT_LT(confirmed, RUNS / 3);  // a seed can change where nothing is left to chance
}

}
