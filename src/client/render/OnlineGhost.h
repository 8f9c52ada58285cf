// Shows another player, or a bot, in the own race.
//
// Snapshots of a runner arrive in bundles and late. The ghost keeps some of them and plays a little behind,
// so that it moves smoothly: between two snapshots, on a clock of its own, which starts once three are there
// and slows down while fewer are left. When none is left it stands, and goes on from there with the next
// bundle: it is then as far behind as the line needs, and later bundles are in time. The owner makes the
// character, whose body isn't simulated, and in each fixed step calls
//
//     ghost.Step(dt, isConnected);
//     ghost.CheckProximity(*ownCharacter, dt);  // where the player wants that
//
// Where nobody plays, the game follows one of them: see WatchedGame.h.
//
// What comes from others may be damaged: the calls that read throw, and the ghost goes on with what it has.
#pragma once

#include <optional>
#include <vector>

#include "engine/data/Json.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/replay/CircularBuffer.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

class OnlineGhost {
public:
    static constexpr int MAX_SNAPSHOTS = 40, INTERPOLATION_SNAPSHOTS = 3;
    static constexpr double TIMEOUT = 5;        // seconds of silence after which it is hidden
    static constexpr double LONGEST_WAY = 0.1;  // seconds between two snapshots; beyond it some are missing
    static constexpr float PROXIMITY_DISTANCE = 2, PROXIMITY_REAPPEAR_DELAY = 0.15f;

    int AvailableSnapshots() const { return snapshots.CurrentSize - currentSnapshotIndex; }  // from now on

    // All that is left of a frame. The ones before a damaged one count.
    void AddSnapshots(
        GameStateReader& reader, const CharacterEntityState& baseCharacterEntityState, int32_t version);
    void AddSnapshot(
        GameStateReader& reader, const CharacterEntityState& baseCharacterEntityState, int32_t version);

    // What the snapshots that have come before leave out.
    void AddDetails(GameStateReader& reader);

    // Takes over a bot's whole run, to be read bit by bit. The reader stands at its beginning in `frame`.
    void AddBotRun(
        const GameStateReader& reader, std::shared_ptr<const Bytes> frame,
        const CharacterEntityState& baseCharacterEntityState);
    void ReadBotRun();

    void Step(float dt, bool isConnected);
    bool CanInterpolate();  // whether it can be shown in this step
    void Interpolate(float dt);
    void CheckProximity(const CharacterEntity& localCharacter, float dt);
    // How long a step of the runner's game is at the moment, 0 while the ghost stands, and from which
    // snapshot it has just gone on.
    float LastStep() const { return lastStep; }
    int ShownSnapshotIndex() const { return shownSnapshotIndex; }

    // Snapshots don't say how long a run has taken: whoever comes in the middle of it hears that at its end.
    bool IsTimeKnown() const {
        return hasSeenStart || (gameLogicState != GameLogicState::PLAYING && lastRunTime > 0);
    }

    static bool IsVersionSupported(int32_t version) { return Replay::IsVersionSupported(version); }

    Ref<CharacterEntity> character;
    Ref<CharacterEntityView> characterView;

    CircularBuffer<OnlineSnapshot> snapshots{MAX_SNAPSHOTS};
    int currentSnapshotIndex = 0;  // the one being shown; the next is where it goes to
    bool interpolationEnabled = false;
    double interpolationTime = 0;         // on the sender's clock
    double lastReceivedSnapshotTime = 0;  // real time

    // The game of the other player, as far as it is shown. Times are on its clock.
    std::optional<GameLogicState> gameLogicState;
    double gameLogicStateStartTime = 0, gameLogicStateTime = 0;
    double gameLogicStateLastDuration = 0;  // of the state before
    int64_t lastRunTime = 0;                // milliseconds; set by the owner when a run has ended

    // The owner's.
    int playerId = 0;
    bool localPlayerInReviveRadius = false;
    std::vector<Json> gameEventQueue;  // each with the "eventTime" at which it is due

private:
    void NoteLogicState(const OnlineSnapshot& shown);
    void Advance(float dt);
    void Forget();

    float lastStep = 0;
    int shownSnapshotIndex = 0;
    bool hasSeenStart = false;
    bool interpolationJustEnabled = false;
    bool isWaiting = false;  // at the last snapshot

    GameStateReader botRunReader;
    std::shared_ptr<const Bytes> botRun;
    CharacterEntityState botRunBase;
    int32_t botRunVersion = 0;

    bool proximity = false;
    float proximityReappearDelay = 0;
};

}
