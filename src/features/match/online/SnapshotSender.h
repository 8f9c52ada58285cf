// Tells the others how the own character moves: a snapshot in every third step, some twenty in a frame. The
// first byte of a frame is its kind, which is that of the mode; then comes who sends it.
//
// Snapshots are written as differences from the character at the start of the level. All clients build the
// same one from the same level, so nobody has to send it.
//
// After each such frame comes one with the details that whoever watches needs.
#pragma once

#include <array>
#include <cstdint>

#include "engine/object/Object.h"
#include "src/shared/records/match/MatchMessages.h"
#include "src/shared/replay/OnlineSnapshot.h"

namespace Brastel {

class GameScreen;
class MatchConnection;

class SnapshotSender final : public Component {
public:
    static constexpr int SNAPSHOT_INTERVAL = 3;                                               // steps
    static constexpr int SNAPSHOT_GROUP_COUNT = 20, SNAPSHOT_GROUP_COUNT_TEAM_SURVIVAL = 10;  // in a frame
    static constexpr int SNAPSHOT_BUFFER_SIZE = 8192;

    static SocketBinaryMessageType FrameType();  // of the current mode

    void RunBegins() { interval = SNAPSHOT_INTERVAL - 1; }  // the first step is told at once
    // After each step of the game. True for the last one of a run.
    bool Step(float dt);
    void DropFrame() { count = 0; }  // what was collected belongs to the round before
    void ResetState();
    double Time() const { return time; }  // seconds of play since the game was opened

private:
    DESCRIBED_PRIVATELY(SnapshotSender)

    void AddSnapshot();
    void SendFrame();
    void BeginFrame(SocketBinaryMessageType type);
    void EndFrame();
    void NoteInput();

    Ref<GameScreen> gameScreen;
    Ref<MatchConnection> connection;

    std::array<uint8_t, SNAPSHOT_BUFFER_SIZE> buffer{};
    GameStateWriter writer{buffer};
    OnlineSnapshot snapshot;
    GameInputState input;  // since the last snapshot
    std::array<OnlineSnapshot::Details, SNAPSHOT_GROUP_COUNT> details;
    double time = 0;
    int interval = 0, count = 0;
    GameLogicState toldState{};  // of the own game
};
DESCRIBE(SnapshotSender, gameScreen, connection)

}
