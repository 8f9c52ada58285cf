/*
 * Ties a recorded run to a ghost character in the game and reads from its snapshots what that
 * character needs. The constructor opens the replay and then adds the character; the destructor
 * removes it again.
 */
#include "src/client/render/ReplayGhost.h"

#include "src/client/render/GameRenderer.h"
#include "src/shared/game/Game.h"

namespace Brastel {

ReplayGhost::ReplayGhost(
    std::shared_ptr<RunData> run, GameRenderer& gameRenderer,
    const std::shared_ptr<const ObjectTileData>& tileData)
    : runData(std::move(run)), replay(std::make_unique<Replay>(*gameRenderer.game)) {
    // Must come before AddGhost: if opening throws, the destructor won't run, and a character
    // added earlier would stay in the game.
    replay->Open(runData->replayPath, ReplayDataOf(*runData));
    characterView = &gameRenderer.AddGhost(runData->displayName, false, tileData);
    character = characterView->Get<CharacterEntity>();
}

ReplayGhost::~ReplayGhost() {
    if (character) character->object->Destroy();
}

void FallAsIn(const ReplaySnapshot& snapshot, CharacterEntity& character) {
    if (snapshot.gravity && *snapshot.gravity != character.gravity) character.SetGravity(*snapshot.gravity);
}

const CharacterEntityState& CharacterIn(const ReplaySnapshot& snapshot) {
    for (const auto& state : snapshot.gameState.entityStates) {
        // The first character found is taken. The reference points into the snapshot and is valid
        // no longer than its state.
        if (auto* character = dynamic_cast<const CharacterEntityState*>(state.get())) return *character;
    }
    throw InvalidDataError("A replay has no character");
}

std::shared_ptr<const Bytes> ReplayDataOf(const RunData& run) {
    // The bytes are copied, so the result doesn't depend on the run staying alive.
    return run.replayData.empty() ? nullptr : std::make_shared<const Bytes>(run.replayData);
}

}
