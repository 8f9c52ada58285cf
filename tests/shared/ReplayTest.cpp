// Runs of a real game, recorded and read again; and files that nobody should trust.
#include "src/shared/replay/Replay.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/files/Files.h"
#include "src/shared/replay/ReplayErrors.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/TemporaryFolders.h"
#include "tests/shared/Errors.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// The order of the members matters: game is a reference into runtime, and replay is bound to game,
// so both have to be built after what they use and destroyed before it. Every test gets a fresh
// set.
class ReplayTest : public testing::Test {
protected:
    // Frames are written and read against base, so it must be the same state on both sides. It is
    // saved once here, straight after a full reset, and Record and the reading tests both pass it
    // on.
    ReplayTest() {
        game.ResetState(true);
        game.SaveState(base, Replay::VERSION);
    }

    // Frame 0, and one for each step.
    void Record(int steps) {
        Runs::Start(game);
        replay.Reset();
        replay.StartRecord(Replay::VERSION);
        // The time is summed in double from a float step, so the tests compare durations with a
        // tolerance of 0.001. Since frame 0 has time 0, 600 steps give 601 frames and a duration
        // of about 10 seconds, which makes a step a sixtieth of a second.
        double time = 0;
        replay.RecordFrame(time, base);
        for (int n = 0; n < steps; ++n) {
            Runs::Step(game);
            replay.RecordFrame(time += double(Game::FIXED_STEP), base);
        }
    }
    void OpenBytes(Bytes bytes) {
        // Open throws a StateError while a recording is going on, so the replay is reset first.
        replay.Reset();
        replay.Open("memory", std::make_shared<Bytes>(std::move(bytes)));
    }
    // Entity 0 is the character: the first test compares this place with that of the
    // CharacterEntity itself.
    Vector2 Place() const { return snapshot.gameState.entityStates.at(0)->pos; }

    TemporaryFolders folders;
    Runtime runtime;
    Game& game = Runs::Load(runtime, Runs::MakeTileLevel());
    Replay replay{game};
    GameState base;
    ReplaySnapshot snapshot;
};

TEST_F(ReplayTest, GivesTheRunBackFromAnywhere) {
    Record(600);
    const Vector2 end = game.GetEntityWithType<CharacterEntity>()->pos;
    const double duration = replay.Duration;
    EXPECT_NEAR(duration, 10, 0.001);
    // Size is asked while the recording is still open. The finished file comes out 8 bytes longer
    // than it.
    const int64_t size = replay.Size;
    const Bytes file = replay.EndRecord();
    EXPECT_EQ(int64_t(file.size()), size + 8);  // the server counts a shorter header

    OpenBytes(file);
    EXPECT_EQ(replay.Version, 15);
    EXPECT_EQ(replay.RandomSeed, 7);
    EXPECT_EQ(replay.Duration, duration);
    EXPECT_EQ(replay.Position, 0);
    std::vector<Vector2> places;
    for (int n = 0; n <= 600; ++n) {
        // IsEnded turns true when frame 600, the last one, is still unread, and ReadFrame must
        // still deliver it. A loop that stops at IsEnded therefore leaves the last frame out.
        EXPECT_EQ(replay.IsEnded(), n == 600);
        replay.ReadFrame(snapshot, base);
        places.push_back(Place());
    }
    EXPECT_EQ(snapshot.time, duration);
    EXPECT_EQ(Place(), end);

    struct {
        double position;
        size_t frame;
    } const SEEKS[]{{5, 300}, {9.99, 600}, {1e9, 600}, {2.001, 121}, {-5, 0}};
    for (auto [position, frame] : SEEKS) {
        replay.Seek(position);
        EXPECT_NEAR(replay.Position, double(frame) / 60, 0.001);
        const double here = replay.Position;
        // Seeking to the position of a frame has to stay on that frame. A search for a strictly
        // later one would move on by one frame each time.
        replay.Seek(here);
        EXPECT_EQ(replay.Position, here);
        replay.ReadFrame(snapshot, base);
        EXPECT_EQ(Place(), places[frame]) << position;
    }
}

TEST_F(ReplayTest, LeadsToTheSameEndWhenSimulatedAgain) {
    // Runs::Step also turns the character round, which isn't an input: stay below.
    Record(190);
    // The hash has to be taken here, as the same game is reset and played again below.
    const uint64_t end = Runs::HashOf(game);
    OpenBytes(replay.EndRecord());
    game.ResetState(true);
    // The seed has to be in place before the start scripts run and the first step is made, or the
    // random draws could differ from those of the recording.
    game.SetRandomSeed(replay.RandomSeed);
    game.ProcessLevelStartScriptActivations();
    // Frame 0 holds the state before the first step, so its input isn't played. Frames are
    // recorded after their step: the input in frame n is the one that led to it, and is set before
    // step n.
    replay.ReadFrame(snapshot, base);
    for (int n = 0; n < 190; ++n) {
        replay.ReadFrame(snapshot, base);
        game.inputState = snapshot.inputState;
        game.Step(Game::FIXED_STEP, false);
    }
    EXPECT_EQ(Runs::HashOf(game), end);
}

TEST_F(ReplayTest, IsWrittenWhileTheNextRunIsRecorded) {
    const std::string path = ReplayFolders::GetLocalFilePath("level", 3, "run");
    EXPECT_EQ(path, Folders::Data() + "/replays/local/level-3/run.replay");
    Record(60);
    Task<> writing = replay.EndRecordAsync(path);
    // Record resets the replay while the first file may still be on its way, so the task must have
    // its own hold on the bytes of the first run.
    Record(5);
    // The path goes through run.replay as if it were a folder. That can't be created, so this task
    // must fail without harming the other.
    const Task<> failing = replay.EndRecordAsync(path + "/below-a-file");
    while (!writing.HasEnded() || !failing.HasEnded()) runtime.RunFrame(0.01);
    EXPECT_EQ(writing.State(), TaskState::COMPLETED);
    EXPECT_EQ(failing.State(), TaskState::FAULTED);
    replay.Open(path);
    // One second means 60 steps: the file holds the first run and not the 5 steps recorded after
    // it.
    EXPECT_NEAR(replay.Duration, 1, 0.001);

    ReplayFolders::ClearLocalAndEditorReplays();
    EXPECT_FALSE(Files::Exists(path));
    // Names become parts of a path, so one that would climb out of its folder is refused with an
    // error instead of being shortened or replaced.
    EXPECT_THROW(ReplayFolders::GetDownloadedFilePath("level", 3, "../run"), ArgumentError);
    EXPECT_THROW(ReplayFolders::GetStockFilePath("..", 3, "easy"), ArgumentError);
}

TEST_F(ReplayTest, DoesOneThingAtATime) {
    ExpectFailure<StateError>([&] { replay.RecordFrame(0, base); }, "Replay is not recording");
    ExpectFailure<StateError>([&] { replay.Seek(0); }, "Replay is not reading");
    replay.StartRecord(Replay::VERSION);
    ExpectFailure<StateError>([&] { replay.StartRecord(Replay::VERSION); }, "Reset must be called first");
    ExpectFailure<StateError>([&] { replay.Open("file"); }, "Reset must be called first");
    ExpectFailure<StateError>([&] { replay.ReadFrame(snapshot, base); }, "Replay is not reading");
    replay.ResetState();
    // With no recording to end, the error comes inside the task and not as a throw from the call.
    // It is there at once, without a frame being run.
    const Task<> ending = replay.EndRecordAsync("file");
    EXPECT_EQ(ending.State(), TaskState::FAULTED);
}

TEST_F(ReplayTest, ReadsTheHeadersOfOldVersions) {
    BinaryWriter file;
    file.WriteCharacters("VEK~");
    file.WriteInt32(7);
    // In this version a 16-bit 3 and three more 16-bit numbers stand between the version and the
    // duration. The reader has to step over them to find the 12.5.
    file.WriteInt16(3);
    for (int16_t unused : {1, 2, 3}) file.WriteInt16(unused);
    file.WriteDouble(12.5);
    file.WriteDouble(0);
    OpenBytes(file.data);
    EXPECT_EQ(replay.Version, 7);
    EXPECT_EQ(replay.Duration, 12.5);
}

TEST_F(ReplayTest, TellsWhyAFileCantBeRead) {
    Record(3);
    const Bytes file = replay.EndRecord();
    // Works on a copy, so each case below has just one wrong byte. The offsets follow the layout:
    // magic at 0, version at 4, duration at 16, then the first frame with its time at 24, its
    // length at 32 and its content from 36.
    auto changed = [&](size_t offset, uint8_t value) {
        Bytes bytes = file;
        bytes.at(offset) = value;
        return bytes;
    };
    ExpectFailure<InvalidDataError>([&] { OpenBytes(changed(3, '?')); }, "Invalid magic number VEK?");
    // 2 and 16 are the nearest numbers outside the range from 3 to 15 that SurvivesDamage draws
    // its versions from.
    ExpectFailure<UnsupportedReplayVersionException>(
        [&] { OpenBytes(changed(4, 2)); }, "Unsupported version 2");
    ExpectFailure<UnsupportedReplayVersionException>(
        [&] { OpenBytes(changed(4, 16)); }, "Unsupported version 16");
    // Byte 23 is the top byte of the duration. With 0xFF there, the 0.05 s of three steps turn
    // into an enormous negative number.
    ExpectFailure<InvalidDataError>([&] { OpenBytes(changed(23, 0xFF)); }, "Invalid time in a replay");

    // Byte 34 is the third of the four length bytes, so a 1 there adds 65536 to the length. Only
    // size - 36 bytes are left after the length, and the message names both numbers. Opening still
    // works, as the error comes with the first read.
    OpenBytes(changed(34, 1));  // the length of the first frame
    ExpectFailure<InvalidDataError>(
        [&] { replay.ReadFrame(snapshot, base); }, "Invalid read byte count " +
                                                       std::to_string(file.size() - 36) + ", expected " +
                                                       std::to_string(65536 + file[32]));
    // A damaged frame is lost alone.
    OpenBytes(changed(36 + file[32] - 4u, 0xFF));
    EXPECT_THROW(replay.ReadFrame(snapshot, base), Error);
    replay.ReadFrame(snapshot, base);
    // Frame 0 has time 0, so a later time proves that the reader has gone on to the next frame.
    EXPECT_GT(snapshot.time, 0);
}

// Whatever happens to the bytes on their way, reading ends or throws.
TEST_F(ReplayTest, SurvivesDamage) {
    Record(20);
    const Bytes file = replay.EndRecord();
    GameState oldBase;
    Runs::Start(game);
    // Versions up to LAST_FULL_VERSION are read against a base saved in that version, later ones
    // against the usual base.
    game.SaveState(oldBase, GameState::LAST_FULL_VERSION);
    // A fixed seed gives the same damage in every run, so a failure can be repeated.
    std::mt19937 random(1);
    auto damaged = std::make_shared<Bytes>(file);
    // The replay is opened once and shares this buffer. Each round restores the file in it and
    // damages it in place, so bytes and length change beneath an open replay.
    replay.Open("memory", damaged);
    int failures = 0;
    for (int n = 0; n < 3000; ++n) {
        *damaged = file;
        damaged->at(4) = uint8_t(3 + random() % 13);  // another version reads other fields
        for (uint32_t changes = random() % 4; changes > 0; --changes) {
            // The first 8 bytes are left out, because a broken magic number or version would be
            // refused before any frame is reached.
            damaged->at(8 + random() % (file.size() - 8)) = uint8_t(random());
        }
        // Every fifth round also cuts the file at a random place, down to no bytes at all.
        if (n % 5 == 0) damaged->resize(random() % file.size());
        try {
            replay.Seek(0);
            const GameState& fitting = replay.Version <= GameState::LAST_FULL_VERSION ? oldBase : base;
            for (int frame = 0; frame < 30 && !replay.IsEnded(); ++frame) replay.ReadFrame(snapshot, fitting);
            // The run lasts a third of a second, so most of these positions, from 0 to 0.99, lie
            // beyond its end.
            replay.Seek(double(random() % 100) / 100);
            replay.ReadFrame(snapshot, fitting);
            // A state that could be read is also loaded, so that odd values which pass the reader
            // meet the game as well.
            game.LoadState(snapshot.gameState, replay.Version);
        } catch (const Error&) {
            ++failures;
        }
    }
    // Without this bound the test would also pass if hardly any damage was noticed.
    EXPECT_GT(failures, 1000);
}

}
