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
    // Of one that is only watched. After a pause a rival in the own race leaps to where they are by now, but
    // whoever watches misses nothing.
    static constexpr int MAX_WATCHED_SNAPSHOTS = 200;
    static constexpr double TIMEOUT = 5;        // seconds of silence after which it is hidden
    static constexpr double LONGEST_WAY = 0.1;  // seconds between two snapshots; beyond it some are missing
    static constexpr float PROXIMITY_DISTANCE = 2, PROXIMITY_REAPPEAR_DELAY = 0.15f;

    explicit OnlineGhost(int mostSnapshots = MAX_SNAPSHOTS) : snapshots(mostSnapshots) {}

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
    // Whether it has gone on in the last step, and from which snapshot.
    bool IsMoving() const { return isMoving; }
    int ShownSnapshotIndex() const { return shownSnapshotIndex; }

    // Snapshots don't say how long a run has taken: whoever comes in the middle of it hears that at its end.
    bool IsTimeKnown() const {
        return hasSeenStart || (gameLogicState != GameLogicState::PLAYING && lastRunTime > 0);
    }

    static bool IsVersionSupported(int32_t version) { return Replay::IsVersionSupported(version); }

    Ref<CharacterEntity> character;
    Ref<CharacterEntityView> characterView;

    CircularBuffer<OnlineSnapshot> snapshots;
    int currentSnapshotIndex = 0;  // the one being shown; the next is where it goes to
    bool interpolationEnabled = false;
    double interpolationTime = 0;         // on the sender's clock
    double lastReceivedSnapshotTime = 0;  // real time

    std::optional<GameLogicState> gameLogicState;  // of the other player's game, as far as it is shown
    double logicStateStart = 0;                    // since when it is in that state, on the sender's clock
    double playDuration = 0;                       // seconds of the last run, as far as it was heard
    int64_t lastRunTime = 0;                       // milliseconds; set by the owner when a run has ended

    // The owner's.
    int playerId = 0;
    bool localPlayerInReviveRadius = false;
    std::vector<Json> gameEventQueue;  // each with the "eventTime" at which it is due

private:
    void NoteLogicState(const OnlineSnapshot& shown);
    void Advance(float dt);
    void Forget();

    bool isMoving = false;
    int shownSnapshotIndex = 0;
    bool hasSeenStart = false;          // of the run that is shown
    std::optional<int64_t> randomSeed;  // of that run; another one began while nobody listened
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
