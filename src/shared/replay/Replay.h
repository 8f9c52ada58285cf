// Records a run, and reads recorded ones.
//
//     replay.StartRecord(Replay::VERSION);
//     replay.RecordFrame(0, base);
//     ...                                 // and one frame after each step
//     replay.EndRecordAsync(path);
//
//     replay.Open(path);
//     replay.Seek(3.5);
//     while (!replay.IsEnded()) replay.ReadFrame(snapshot, base);
//
// Each frame holds the input of a step and the state of the game after it, as differences from a base: the
// state at the start of the level, saved under the rules of the replay's version (at most 12, or newer). So
// frames can be read from anywhere. The seed stands in the file as well: a run can be simulated again from
// its inputs.
//
// Files come from other players too: damaged ones end in an error. Every operation throws what goes wrong;
// the caller tells the player and resets the replay.
//
// A file: "VEK~", version, seed, time of the last frame; then for each frame its time, its length and its
// bits. Behind the check that closes a frame may stand what readers may pass over: a 1 and the runner's
// gravity, from its first change on.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/base/Task.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/BinaryWriter.h"
#include "engine/object/Ref.h"
#include "src/shared/replay/GameStateReader.h"
#include "src/shared/replay/GameStateWriter.h"
#include "src/shared/replay/ReplaySnapshot.h"

namespace Brastel {

class CharacterEntity;
class Game;

enum class ReplayState { NONE, RECORDING, READING };

class Replay {
public:
    static constexpr int32_t VERSION = 15, MIN_COMPATIBLE_VERSION = 3;
    static constexpr int32_t BUFFER_SIZE = 8192;      // that a frame can take
    static constexpr size_t LARGEST_FILE = 16 << 20;  // unpacked; far above what servers take
    static constexpr std::string_view REPLAY_MAGIC_NUMBER = "VEK~";

    explicit Replay(Game& game);

    void StartRecord(int32_t version);
    void RecordFrame(double time, const GameState& baseGameState);
    // Ends the recording and gives the file's content.
    Bytes EndRecord();
    // The same into a file, which is written in the background. The replay can record anew at once. Gives the
    // content as well to whoever needs it if that fails.
    Task<> EndRecordAsync(const std::string& filePath, std::shared_ptr<const Bytes>* content = nullptr);

    // With a buffer, the path only tells where it came from.
    void Open(const std::string& path, std::shared_ptr<const Bytes> buffer = nullptr);
    void ReadFrame(ReplaySnapshot& snapshot, const GameState& baseGameState);
    void Seek(double newPosition);                         // to the first frame that isn't earlier
    bool IsEnded() const { return Duration <= Position; }  // only the last frame is left

    void Reset();
    void ResetState() { State = ReplayState::NONE; }  // stops, and leaves the rest for the next start
    void Shutdown() { Reset(); }

    static bool IsVersionSupported(int32_t version) {
        return version >= MIN_COMPATIBLE_VERSION && version <= VERSION;
    }

    // To be read only.
    int32_t Version = 0;
    int64_t RandomSeed = 0;
    double Duration = 0;  // seconds: the time of the last frame
    double Position = 0;  // the time of the frame that is read next
    int64_t Size = 0;     // bytes recorded so far, as the server counts them
    ReplayState State{};

private:
    static constexpr int64_t HEADER_SIZE = 16;
    static constexpr size_t DURATION_OFFSET = 16;
    static constexpr size_t USUAL_SIZE = 1 << 20;  // has room for runs of minutes

    void ReadHeader();
    double ReadTime();
    ByteSpan TakeFrame();

    Ref<Game> game;
    GameState gameState;
    Ref<CharacterEntity> runner;     // of the run that is recorded
    bool hasGravityChanged = false;  // in that run
    std::array<uint8_t, BUFFER_SIZE> buffer;
    GameStateWriter writer{buffer};
    GameStateReader reader;
    BinaryWriter output;
    std::shared_ptr<const Bytes> inputFile;
    BinaryReader input{{}};
};

}
