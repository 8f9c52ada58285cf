// A recorded run that is shown beside another one.
#pragma once

#include <memory>
#include <utility>

#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/records/levels/RunData.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

class GameRenderer;

struct ReplayGhost {
    // Opens the replay and makes the character, dressed as nobody yet. Throws what is wrong with the replay,
    // and leaves nothing in the game.
    ReplayGhost(
        std::shared_ptr<RunData> runData, GameRenderer& gameRenderer,
        const std::shared_ptr<const ObjectTileData>& tileData);
    ~ReplayGhost();  // takes its character along

    std::shared_ptr<RunData> runData;
    std::unique_ptr<Replay> replay;  // open for reading
    Ref<CharacterEntity> character;
    Ref<CharacterEntityView> characterView;
    // Between which it is shown.
    std::unique_ptr<ReplaySnapshot> baseSnapshot = std::make_unique<ReplaySnapshot>(),
                                    targetSnapshot = std::make_unique<ReplaySnapshot>();
    bool hasTarget = false;  // no longer once the run is over
    float offset = 0;        // seconds that it runs ahead

    void SwapSnapshots() { std::swap(baseSnapshot, targetSnapshot); }
};

// Has the character fall as the runner fell, where the replay tells that.
void FallAsIn(const ReplaySnapshot& snapshot, CharacterEntity& character);
// The runner's character; throws when a damaged replay has none.
const CharacterEntityState& CharacterIn(const ReplaySnapshot& snapshot);
// Null when the replay lies in a file.
std::shared_ptr<const Bytes> ReplayDataOf(const RunData& run);

}
