/*
 * Plays a replay in a fixed look by loading one recorded frame per step into the character, after
 * Rewind has brought replay, character and view back to the start.
 */
#include "src/features/match/PracticeGhost.h"

namespace Brastel {

PracticeGhost::PracticeGhost(
    std::shared_ptr<RunData> runData, GameRenderer& gameRenderer,
    const std::shared_ptr<const ObjectTileData>& tileData)
    : ReplayGhost(std::move(runData), gameRenderer, tileData) {
    characterView->SetSkin("generic");
    characterView->SetGliderSkin("default");
    characterView->SetHookSkin("default");
    characterView->SetTrail("notrail", "");
}

void PracticeGhost::Rewind(const BaseGameStates& bases) {
    replay->Seek(0);
    character->ResetState();
    characterView->ResetState();
    // Loads the first frame at once, so that the ghost doesn't stand there in its bare reset
    // state.
    Step(bases);
}

void PracticeGhost::Step(const BaseGameStates& bases) {
    if (replay->IsEnded()) return;
    replay->ReadFrame(*baseSnapshot, bases.For(*replay));
    character->LoadState(CharacterIn(*baseSnapshot));
    FallAsIn(*baseSnapshot, *character);
    character->SynchronizeTransform();
}

}
