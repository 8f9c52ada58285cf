/*
 * Plays back a remote runner from a ring of snapshots, which AddSnapshot fills from arriving
 * frames or, through ReadBotRun, from a stored run. In each step CanInterpolate decides whether
 * there is enough to show; Interpolate then places the character between the current snapshot and
 * the next, and Advance moves the clock and the index on. The index counts from the oldest
 * snapshot in the ring, so it has to shift whenever one is removed.
 */
#include "src/client/render/OnlineGhost.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

// --- What arrives

void OnlineGhost::AddSnapshots(GameStateReader& reader, const CharacterEntityState& base, int32_t version) {
    while (reader.AvailableBytes() > OnlineSnapshot::PADDING) AddSnapshot(reader, base, version);
}

void OnlineGhost::AddSnapshot(GameStateReader& reader, const CharacterEntityState& base, int32_t version) {
    // Removing the oldest moves the others down by one: what was at index 5 is now at 4. At index
    // 0 the current snapshot itself is lost, so the clock is raised to the new oldest one and
    // doesn't lag behind it.
    if (snapshots.IsFull()) {
        snapshots.Pop();
        if (currentSnapshotIndex > 0) --currentSnapshotIndex;
        interpolationTime = std::max(interpolationTime, snapshots[currentSnapshotIndex].time);
    }
    // Read into the free slot first and counted by Push only afterwards; if reading throws, the
    // damaged snapshot isn't among those shown.
    snapshots.Next().Read(reader, base, version);
    snapshots.Push();
    lastReceivedSnapshotTime = GetClock().realTime;
}

void OnlineGhost::AddDetails(GameStateReader& reader) {
    for (const OnlineSnapshot::Details& details : OnlineSnapshot::ReadDetails(reader)) {
        for (int n = 0; n < snapshots.CurrentSize; ++n) {
            // Details belong to the snapshot with exactly the same time. If it has left the ring
            // already, they are dropped.
            if (snapshots[n].time == details.time) snapshots[n].details = details;
        }
    }
}

void OnlineGhost::AddBotRun(
    const GameStateReader& reader, std::shared_ptr<const Bytes> frame, const CharacterEntityState& base) {
    // Cleared first and set only after the version has been accepted, so a refused run leaves none
    // to read. Holding the frame keeps the bytes alive for the copied reader.
    botRun = nullptr;
    botRunReader = reader;
    botRunVersion = OnlineSnapshot::ReadHead(botRunReader);
    if (!IsVersionSupported(botRunVersion)) {
        throw InvalidDataError("Unsupported version " + std::to_string(botRunVersion));
    }
    botRunBase = base;
    botRun = std::move(frame);
    Forget();
}

// Only as much as is shown soon: a run of minutes wouldn't fit.
void OnlineGhost::ReadBotRun() {
    if (!botRun || botRunReader.AvailableBytes() <= OnlineSnapshot::PADDING) return;
    // At most one snapshot is read in each step, and only when fewer than three are left from the
    // current one on.
    if (AvailableSnapshots() >= INTERPOLATION_SNAPSHOTS) return;
    try {
        AddSnapshot(botRunReader, botRunBase, botRunVersion);
    } catch (...) {
        botRun = nullptr;  // whatever follows is misread too
        throw;
    }
}

// --- What is shown

void OnlineGhost::Step(float dt, bool isConnected) {
    try {
        if (isConnected) ReadBotRun();
    } catch (...) {
        Log::Error("can't read the run of a bot: " + Log::CurrentException());
    }
    isMoving = CanInterpolate();
    if (isMoving) Interpolate(dt);
    // Measured in real time. A bot counts as silent too once its run has been read to the end. A
    // ghost that has won stays visible, and Interpolate shows a hidden one again.
    const bool isSilent = GetClock().realTime - lastReceivedSnapshotTime > TIMEOUT;
    if (!isSilent || !character->object->IsActive() || character->logicState == CharacterLogicState::WON)
        return;
    character->object->SetActive(false);
    Log::Info("ghost " + std::to_string(playerId) + " disabled because of timeout");
}

void OnlineGhost::Forget() {
    snapshots.Clear();
    currentSnapshotIndex = 0;
    // With isWaiting false, the next start takes interpolationTime from its first snapshot, so the
    // old time needn't be cleared.
    interpolationEnabled = isWaiting = false;
}

bool OnlineGhost::CanInterpolate() {
    // Showing needs two snapshots, one to come from and one to go to. The clock keeps its value
    // while waiting.
    if (interpolationEnabled && AvailableSnapshots() < 2) {
        interpolationEnabled = false;
        isWaiting = true;
    }
    if (interpolationEnabled) return true;
    if (isWaiting && AvailableSnapshots() > 1) {
        const double way = snapshots[currentSnapshotIndex + 1].time - snapshots[currentSnapshotIndex].time;
        // A way of 0.05 seconds is continued. One of 0.3, or one back in time, is skipped: the
        // ghost starts afresh at the snapshot behind the gap.
        if (way < 0 || way > LONGEST_WAY) {  // nobody knows what was between them
            ++currentSnapshotIndex;
            isWaiting = false;
        }
    }
    if (AvailableSnapshots() < INTERPOLATION_SNAPSHOTS) return false;
    interpolationEnabled = true;
    // After a mere wait the clock goes on where it stood. Any other start sets it to the current
    // snapshot and has the view told by Interpolate.
    if (std::exchange(isWaiting, false)) return true;
    interpolationJustEnabled = true;
    interpolationTime = snapshots[currentSnapshotIndex].time;
    return true;
}

void OnlineGhost::Interpolate(float dt) {
    const OnlineSnapshot &from = snapshots[currentSnapshotIndex], &to = snapshots[currentSnapshotIndex + 1];
    shownSnapshotIndex = currentSnapshotIndex;
    NoteLogicState(from);
    character->object->SetActive(true);
    character->LoadState(from.characterEntityState);
    const bool wasPlaying = from.gameLogicState != GameLogicState::STARTING;
    const bool restarts = wasPlaying && to.gameLogicState == GameLogicState::STARTING;
    // The next snapshot is back at the start of the level. Blending towards it would drag the
    // character across, so it stays where it is until the clock gets there.
    if (!restarts) {
        // From 2.00 to 2.04 with the clock at 2.01, the share is 0.25.
        const auto share = float(MathUtils::InverseLerp(from.time, to.time, interpolationTime));
        character->Interpolate(to.characterEntityState, MathUtils::Clamp(share, 0.0f, 1.0f));
    }
    character->SynchronizeTransform();

    Advance(from.gameLogicState == GameLogicState::ENDING ? dt * Constants::ENDING_TIMESCALE : dt);
    // Advance may have changed the index, so this asks whether the clock has just passed into the
    // new run.
    if (wasPlaying && snapshots[currentSnapshotIndex].gameLogicState == GameLogicState::STARTING) {
        character->ResetState();
        characterView->ResetState();
    }
    if (std::exchange(interpolationJustEnabled, false)) characterView->ResetOnInterpolationStart();
}

void OnlineGhost::NoteLogicState(const OnlineSnapshot& shown) {
    // A new run has its own seed; forgetting the old one keeps the next details from looking like
    // a missed start.
    if (shown.gameLogicState == GameLogicState::STARTING) randomSeed.reset();
    if (shown.details) {
        // The seed changed without a STARTING being shown, so the beginning of this run was
        // missed.
        if (randomSeed && *randomSeed != shown.details->randomSeed) hasSeenStart = false;
        randomSeed = shown.details->randomSeed;
    }
    if (gameLogicState == shown.gameLogicState) return;
    if (gameLogicState == GameLogicState::PLAYING) playDuration = shown.time - logicStateStart;
    gameLogicState = shown.gameLogicState;
    logicStateStart = shown.time;
    if (gameLogicState == GameLogicState::STARTING) lastRunTime = 0, hasSeenStart = true;
}

// Runs slower while there is little ahead, so that the next bundle may still come in time.
void OnlineGhost::Advance(float dt) {
    // The current snapshot counts as well: with three the clock runs at full speed, with two at
    // 0.9 of it.
    const int missing = std::max(INTERPOLATION_SNAPSHOTS - AvailableSnapshots(), 0);
    interpolationTime += double(dt * std::max(1 - float(missing) * 0.1f, 0.1f));
    // One step may pass several snapshots, but the last one stays current.
    while (AvailableSnapshots() > 1 && interpolationTime >= snapshots[currentSnapshotIndex + 1].time) {
        ++currentSnapshotIndex;
    }
}

void OnlineGhost::CheckProximity(const CharacterEntity& localCharacter, float dt) {
    if ((localCharacter.pos - character->pos).LengthSquared() < PROXIMITY_DISTANCE * PROXIMITY_DISTANCE) {
        characterView->Hide(LocalData::Instance().settings.game.disableGhostNamesInProximity);
        proximity = true;
    } else if (proximity) {
        // Leaving the radius only starts the delay. With steps of 0.02 the 0.15 seconds are used
        // up in the eighth step after that, and ShowAgain is called once. Coming near again before
        // then hides it anew.
        proximity = false;
        proximityReappearDelay = PROXIMITY_REAPPEAR_DELAY;
    } else if (proximityReappearDelay > 0) {
        proximityReappearDelay = std::max(proximityReappearDelay - dt, 0.0f);
        if (proximityReappearDelay == 0) characterView->ShowAgain();
    }
}

}
