/*
 * A replay either records or reads, and State tells which; both start from NONE. Recording runs
 * through StartRecord, RecordFrame for each step and EndRecord, which hands over the finished
 * bytes. Reading runs through Open, then ReadFrame and Seek in any order, and Reset before the
 * object is used again. After the header, a file is a row of frames, each with its time, its
 * length and its bits. While reading, Position is the time of the next frame, already taken from
 * the input, until the last frame has been read.
 */
#include "src/shared/replay/Replay.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "engine/files/Files.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/replay/GameSerializer.h"
#include "src/shared/replay/ReplayErrors.h"
#include "src/shared/replay/StateFields.h"

namespace Brastel {

namespace {

void Require(bool holds, const char* message) {
    if (!holds) throw StateError(message);
}

double MillisecondsSince(std::chrono::steady_clock::time_point start) {
    // The steady clock isn't moved when the system time is set, so the span can't be negative.
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}

Replay::Replay(Game& game) : game(&game) {}

// --- Recording --------------------------------------------------------------------------------------------

void Replay::StartRecord(int32_t version) {
    Require(State == ReplayState::NONE, "Reset must be called first");
    if (version < GameSerializer::FIRST_WRITTEN_VERSION || version > VERSION) {
        throw UnsupportedReplayVersionException("Unsupported version " + std::to_string(version));
    }
    Version = version;
    RandomSeed = game->randomSeed;
    Duration = 0;
    Size = HEADER_SIZE;
    // May be null in a game without a character; RecordFrame then leaves gravity out.
    runner = game->GetEntityWithType<CharacterEntity>();
    hasGravityChanged = false;
    output.data.clear();
    output.data.reserve(USUAL_SIZE);
    output.WriteCharacters(REPLAY_MAGIC_NUMBER);
    output.WriteInt32(Version);
    output.WriteInt64(RandomSeed);
    output.WriteDouble(Duration);  // known at the end
    State = ReplayState::RECORDING;
}

void Replay::RecordFrame(double time, const GameState& baseGameState) {
    Require(State == ReplayState::RECORDING, "Replay is not recording");
    // The state must be saved under the rules of the version it is written in, as the base was.
    game->SaveState(gameState, Version);
    writer.Clear();
    GameSerializer::Serialize(writer, game->inputState, Version);
    GameSerializer::Serialize(writer, gameState, baseGameState, Version);
    writer.WriteCheck();
    // Once the runner's gravity has differed from the level's, it is written in all later frames,
    // even after it has returned to normal. Frames up to then end with the check and cost nothing
    // extra.
    hasGravityChanged |= runner && runner->gravity != game->levelData->gravity;
    if (hasGravityChanged && runner) {
        // Tells the reader that gravity follows. It finds this bit only if bytes are left behind
        // the check.
        writer.Write(true);
        FieldWriter{writer, Version}.Plain(runner->gravity);
    }
    // Has to come before the length is taken, so that the last bits count as well.
    writer.Flush();

    const auto frame = ByteSpan(buffer).first(writer.GetLength());
    output.WriteDouble(time);
    output.WriteInt32(int32_t(frame.size()));
    output.WriteBytes(frame);
    // Eight bytes for the time and four for the length: a frame of 100 bytes adds 112.
    Size += int64_t(sizeof time + sizeof(int32_t) + frame.size());
    Duration = time;
}

Bytes Replay::EndRecord() {
    Require(State == ReplayState::RECORDING, "Replay is not recording");
    State = ReplayState::NONE;
    // Overwrites the 0 that StartRecord put in the header. The recording state ensures that the
    // header is there.
    std::memcpy(output.data.data() + DURATION_OFFSET, &Duration, sizeof Duration);
    // Moves the bytes out without a copy and leaves the output empty for the next recording.
    return std::exchange(output.data, {});
}

// Errors come out through the task and not as exceptions, including a call while nothing is being
// recorded. The content is set before the file is written, so it can be used without waiting for
// the task.
Task<> Replay::EndRecordAsync(const std::string& filePath, std::shared_ptr<const Bytes>* content) {
    TaskSource<> ending;
    try {
        // Shared, since the background write needs the bytes for as long as it runs, whatever the
        // caller does with its own pointer.
        auto file = std::make_shared<const Bytes>(EndRecord());
        if (content) *content = file;
        auto start = std::chrono::steady_clock::now();
        Files::RunInBackground(
            [file, filePath] { Files::Write(filePath, *file); },
            [ending, start, size = Size](std::exception_ptr failure) mutable {
                if (failure) return ending.Fail(failure);
                Log::Info(
                    "copying replay file took " + std::to_string(std::lround(MillisecondsSince(start))) +
                    "ms size=" + std::to_string(size));
                ending.Complete();
            });
    } catch (...) {
        ending.Fail(std::current_exception());
    }
    return ending.GetTask();
}

// --- Reading ----------------------------------------------------------------------------------------------

void Replay::Open(const std::string& path, std::shared_ptr<const Bytes> given) {
    Require(State == ReplayState::NONE, "Reset must be called first");
    Log::Info("opening replay: " + path);
    // Set before anything is read. If the file or its header is bad, the state stays at READING,
    // and Reset must be called before another Open.
    State = ReplayState::READING;
    // With given content the path serves only for the log.
    inputFile = given ? std::move(given) : std::make_shared<const Bytes>(Files::Read(path));
    ReadHeader();
    Log::Info("replay initialized version=" + std::to_string(Version));
}

// Seek calls this too, to start again from the first frame, so it must set up the input anew and
// end with the time of that frame in Position.
void Replay::ReadHeader() {
    input = BinaryReader(*inputFile);
    std::string magic = input.ReadCharacters(REPLAY_MAGIC_NUMBER.size());
    if (magic != REPLAY_MAGIC_NUMBER) {
        throw InvalidDataError("Invalid magic number " + Unicode::Repaired(std::move(magic)));
    }
    const int32_t version = input.ReadInt32();
    if (!IsVersionSupported(version)) {
        throw UnsupportedReplayVersionException("Unsupported version " + std::to_string(version));
    }
    Version = version;
    if (Version <= 7) {  // a list that nobody needs any more
        const int16_t count = input.ReadInt16();
        // A count of 3 skips six bytes. Zero or a negative count skips nothing.
        if (count > 0) input.ReadBytes(size_t(count) * sizeof(int16_t));
    }
    if (Version >= 13) RandomSeed = input.ReadInt64();
    Duration = ReadTime();
    Position = ReadTime();
}

double Replay::ReadTime() {
    const double time = input.ReadDouble();
    // Seek compares and adds up its way by these times, and a NaN would make its comparisons
    // false.
    if (!std::isfinite(time) || time < 0) throw InvalidDataError("Invalid time in a replay");
    return time;
}

ByteSpan Replay::TakeFrame() {
    const int32_t length = input.ReadInt32();
    // The sign is tested first, because a negative length would turn into a huge one when
    // converted to size_t.
    if (length < 0 || length > BUFFER_SIZE || size_t(length) > input.Left()) {
        throw InvalidDataError(
            "Invalid read byte count " + std::to_string(std::min(input.Left(), size_t(BUFFER_SIZE))) +
            ", expected " + std::to_string(length));
    }
    return input.ReadBytes(size_t(length));
}

void Replay::ReadFrame(ReplaySnapshot& snapshot, const GameState& baseGameState) {
    Require(State == ReplayState::READING, "Replay is not reading");
    const ByteSpan frame = TakeFrame();
    // First on to the next one: a damaged frame is then the only one that is lost.
    snapshot.time = Position;
    // No time follows the last frame, so Position stays at Duration there.
    if (Position < Duration) Position = ReadTime();
    reader.SetBuffer(frame);
    reader.SetLength(frame.size());
    GameSerializer::Deserialize(reader, snapshot.inputState, Version);
    GameSerializer::Deserialize(reader, snapshot.gameState, baseGameState, Version);
    reader.ReadCheck();
    // A snapshot is used again for other frames, and an old gravity must not show up in one that
    // has none.
    snapshot.gravity.reset();
    // Without bytes behind the check there is no gravity; if some are left, their first bit
    // decides.
    if (reader.GetPosition() == frame.size() || !reader.ReadBoolean()) return;
    FieldReader{reader, Version}.Plain(snapshot.gravity.emplace());
}

void Replay::Seek(double newPosition) {
    Require(State == ReplayState::READING, "Replay is not reading");
    newPosition = std::clamp(newPosition, 0.0, Duration);
    // The input only runs forward, so going back means starting over. Equal times count as well:
    // after the last frame Position still is Duration, though that frame is already gone.
    if (newPosition <= Position) ReadHeader();
    // Stops at the first frame at or after the wanted time. With frames at 0, 0.5 and 1, seeking
    // 0.7 skips two and the next ReadFrame gives the one at 1. The clamp to Duration keeps the
    // loop from looking for a time behind the last frame.
    while (newPosition > Position) {
        TakeFrame();
        Position = ReadTime();
    }
}

void Replay::Reset() {
    State = ReplayState::NONE;
    output.data.clear();
    // The reader lets go of the file's bytes before they are released in the next line.
    input = BinaryReader({});
    inputFile = nullptr;
    Duration = Position = 0;
    Size = 0;
}

}
