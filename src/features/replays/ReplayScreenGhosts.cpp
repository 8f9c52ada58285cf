// The compared runs: characters that only their replays move.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Runtime.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/replays/ReplayScreen.h"
#include "src/features/replays/ReplayUI.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/entities/CharacterRecord.h"

namespace Brastel {

namespace {

constexpr size_t GHOST_SKINS = 4;  // "ghost_1" and on

}

void ReplayScreen::SetGhostRuns(const Runs& runDatas) {
    Log::Info("loading " + std::to_string(runDatas.size()) + " ghost runs");
    // Ghosts are matched by the id of their run. Those that stay keep their place in front and new
    // ones go to the end, so the order may differ from that of runDatas.
    RemoveGhosts([&](const ReplayGhost& ghost) {
        return std::ranges::none_of(runDatas, [&](const auto& run) { return run->id == ghost.runData->id; });
    });
    for (const auto& run : runDatas) {
        const bool isShown =
            std::ranges::any_of(Ghosts, [&](const auto& ghost) { return ghost->runData->id == run->id; });
        // Ghosts grows within the loop, so a run listed twice is added once.
        if (!isShown) AddGhost(run);
    }
    // Removals shift the indexes and may take the followed ghost away, so the camera goes back to
    // the main run.
    FollowCameraIndex = 0;
    if (Character) gameCamera->SetCharacter(Character.Get());
    // Needed for more than the pause: new ghosts have read no frame yet, and Restart seeks and
    // starts them all.
    Restart(ReplayScreenState::PAUSED);
}

ReplayScreen::Runs ReplayScreen::GetGhostRuns() const {
    Runs runs;
    for (const auto& ghost : Ghosts) runs.push_back(ghost->runData);
    return runs;
}

// One that can't be read is left out.
void ReplayScreen::AddGhost(const std::shared_ptr<Brastel::RunData>& run) {
    try {
        Ghosts.push_back(
            std::make_unique<ReplayGhost>(run, *gameRenderer, Character ? Character->tileData : nullptr));
        DressGhost(Ghosts.size() - 1);
    } catch (...) {
        ErrorHandler::ShowReplayError(std::current_exception());
    }
}

// Destroys the ghosts at once and moves later ones down, so an index kept from before may mean
// another ghost or none.
void ReplayScreen::RemoveGhosts(const std::function<bool(const ReplayGhost&)>& condition) {
    std::erase_if(Ghosts, [&](const std::unique_ptr<ReplayGhost>& ghost) { return condition(*ghost); });
}

void ReplayScreen::DressGhost(size_t index) {
    const ReplayGhost& ghost = *Ghosts[index];
    if (!ghostSkins) return ghost.characterView->Dress(*ghost.runData);
    Brastel::RunData numbered;
    // The numbers go round: the ghosts at indexes 0 to 3 get "ghost_1" to "ghost_4", and index 4
    // gets "ghost_1" again.
    numbered.skin = "ghost_" + std::to_string(index % GHOST_SKINS + 1);
    numbered.gliderSkin = numbered.hookSkin = numbered.trail = "default";
    ghost.characterView->Dress(numbered);
}

void ReplayScreen::ToggleGhostSkins() {
    ghostSkins = !ghostSkins;
    for (size_t n = 0; n < Ghosts.size(); ++n) {
        Ghosts[n]->characterView->SetSkin(
            ghostSkins ? "ghost_" + std::to_string(n % GHOST_SKINS + 1) : Ghosts[n]->runData->skin);
    }
    ShowToast(ghostSkins ? "ghost_skins_enabled" : "ghost_skins_disabled");
}

// --- Moving -----------------------------------------------------------------------------------------------

void ReplayScreen::StartGhost(ReplayGhost& ghost) {
    ReadFrame(*ghost.replay, *ghost.baseSnapshot);
    // A replay with a single frame has no target; the ghost then just stands in its base frame.
    ghost.hasTarget = !ghost.replay->IsEnded();
    if (ghost.hasTarget) ReadFrame(*ghost.replay, *ghost.targetSnapshot);
    ghost.character->SetGravity(game->levelData->gravity);
    // Shown at the time of its own first frame, so the share is 0. The offset to the main clock
    // counts from MoveGhost on.
    ShowGhost(ghost, ghost.baseSnapshot->time);
}

// After its end a ghost stays where it is.
void ReplayScreen::MoveGhost(ReplayGhost& ghost) {
    const double time = InterpolationTime + double(ghost.offset);
    // Catches up over as many frames as the step has passed. Once hasTarget is false the target is
    // an old frame, so both this loop and ShowGhost have to ask for it first.
    while (ghost.hasTarget && time >= ghost.targetSnapshot->time) {
        if (IsTeamRun()) {
            // Needs both frames, and so comes before the swap.
            HitUnit(*ghost.character, CharacterIn(*ghost.baseSnapshot), CharacterIn(*ghost.targetSnapshot));
        }
        ghost.SwapSnapshots();
        ghost.hasTarget = !ghost.replay->IsEnded();
        if (ghost.hasTarget) ReadFrame(*ghost.replay, *ghost.targetSnapshot);
    }
    ShowGhost(ghost, time);
    // Follows ShowGhost, so that the collisions are those of the place where the ghost now stands.
    if (IsTeamRun()) game->SimulateCollisions(*ghost.character);
}

// Team-mates share a level: what one of them has set off, the others have met.
bool ReplayScreen::IsTeamRun() const { return IsLevelStepped() && RunData->teamSurvival; }

void ReplayScreen::ListTeam() {
    // Emptied for other runs as well, or characters of an earlier team would stay listed.
    game->otherCharacters.clear();
    if (!IsTeamRun()) return;
    for (const auto& ghost : Ghosts) game->otherCharacters.push_back(ghost->character);
}

void ReplayScreen::ShowGhost(ReplayGhost& ghost, double time) {
    // The base frame is loaded afresh each time, so interpolation starts from it and not from the
    // last position shown.
    ghost.character->LoadState(CharacterIn(*ghost.baseSnapshot));
    FallAsIn(*ghost.baseSnapshot, *ghost.character);
    if (ghost.hasTarget) {
        const double share =
            MathUtils::InverseLerp(ghost.baseSnapshot->time, ghost.targetSnapshot->time, time);
        // With frames at 4.0 and 4.2, a time of 4.05 gives a share of 0.25. The clamp holds a
        // ghost on its base frame while its time lies before that.
        ghost.character->Interpolate(
            CharacterIn(*ghost.targetSnapshot), float(MathUtils::Clamp(share, 0.0, 1.0)));
    }
    ghost.character->SynchronizeTransform();
}

// --- Whom the camera follows ------------------------------------------------------------------------------

const Brastel::RunData& ReplayScreen::FollowedRun() const {
    // Index 1 is Ghosts[0]. One beyond the last ghost throws.
    return FollowCameraIndex == 0 ? *RunData : *Ghosts.at(size_t(FollowCameraIndex) - 1)->runData;
}

CharacterEntity* ReplayScreen::FollowedCharacter() const {
    return FollowCameraIndex == 0 ? Character.Get()
                                  : Ghosts.at(size_t(FollowCameraIndex) - 1)->character.Get();
}

void ReplayScreen::FollowCharacter(int index) {
    // Has to be set first, as FollowedCharacter goes by it.
    FollowCameraIndex = index;
    gameCamera->SetCharacter(FollowedCharacter());
    gameCamera->StartFollow();
    if (!(GetClock().timeScale > 0)) gameCamera->SnapToTarget();  // no step takes it there
}

}
