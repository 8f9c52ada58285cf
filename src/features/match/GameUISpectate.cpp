// Watching others: whom the camera follows, and in a cup which division.
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// In modes in which one waits for the others, whoever is out watches them.
bool GameUI::IsSpectating() const {
    // A pure spectator watches in every mode; the rest of the method is about players who are out.
    if (Context::Instance()->spectator) return true;
    const CharacterEntity* character = gameScreen->Character.Get();
    // Without a character there is nobody who could be out.
    if (!character) return false;
    const CharacterLogicState state = character->logicState;
    switch (MatchSession::Mode()) {
        case GameMode::TEAM_SURVIVAL_RACE:
            return state == CharacterLogicState::DEAD || state == CharacterLogicState::REVIVE;
        case GameMode::ROUNDS_RACE:
            // Whoever has reached the goal also waits for the round to end, so WON counts here,
            // unlike in team survival.
            return state == CharacterLogicState::WON || state == CharacterLogicState::DEAD;
        default:
            return false;
    }
}

bool GameUI::CanRestart() const {
    const MatchSession& match = *gameScreen->match;
    if (!gameScreen->Running || match.IsSpectator()) return false;
    const CharacterEntity* character = gameScreen->Character.Get();
    // Where death isn't final, or no character exists yet, nothing stands against a restart.
    if (!match.IsDeathFinal() || !character) return true;
    // Where death is final, a restart is open to a character still in play, or to one that is out
    // but has reached a checkpoint. A DEAD one with `checkpointEntityId` 0 has to wait, and one
    // that has WON is done.
    return character->logicState == CharacterLogicState::NORMAL ||
           (character->logicState != CharacterLogicState::WON && character->checkpointEntityId != 0);
}

void GameUI::UpdateSpectateUI() {
    // May be called before a screen is set.
    if (!gameScreen) return;
    restartButton->SetActive(CanRestart());
    // A cup has its own idea of who is watched, `spectateInfo` and `cup.spectating`, so nothing
    // below applies to it.
    if (MatchSession::Mode() == GameMode::CUP) {
        if (Context::Instance()->cup) ShowCupSpectate(*Context::Instance()->cup);
        return;
    }
    const bool isSpectating = IsSpectating();
    const int followed = gameScreen->match->spectating->FollowedPlayerId;
    // Also called with false, which gives the input back to the character once the free camera
    // ends.
    ShowFreeCamera(isSpectating && followed == 0);
    spectateGo->SetActive(isSpectating);
    spectateDivisionGo->SetActive(false);
    if (!isSpectating) return;
    // Kept in a local because the iterator found next points into it.
    const auto players = MatchRecord::GetPlayers(*Context::Instance());
    const auto player = std::ranges::find(players, followed, &Player::playerId);
    spectateDisplayNameLabel->SetText(followed == 0             ? Localization::Get("free_camera")
                                      : player != players.end() ? player->displayName
                                                                : "");
}

void GameUI::ShowCupSpectate(const Cup& cup) {
    spectateGo->SetActive(cup.spectating);
    if (!cup.spectating) return;
    // Empty after a change of division, as ChangeCupSpectate clears the info when it has no listed
    // player to put there.
    spectateDisplayNameLabel->SetText(spectateInfo ? spectateInfo->displayName : "");
    spectateDivisionGo->SetActive(true);
    spectateDivisionLabel->SetText(Localization::Get("division_x", cup.division + 1));
}

// Fingers on it move the view. Whoever lifts one after it has gone isn't heard, so the character then listens
// again.
void GameUI::ShowFreeCamera(bool value) {
    freeCameraOverlayGo->SetActive(value);
    if (!value) gameScreen->input->Disabled = false;
}

void GameUI::SpectatedPlayerChanged(const CupPlayer& player) {
    // Set before the two updates, which both read it.
    spectateInfo = CupPlayerSpectateInfo{player.playerId, player.displayName, player.position};
    UpdatePositionUI();
    UpdateSpectateUI();
}

void GameUI::Follow(int playerId) {
    // The id comes first: the position and the name shown below are looked up by it.
    gameScreen->match->spectating->FollowedPlayerId = playerId;
    gameScreen->match->spectating->UpdateCamera();
    UpdatePositionUI();
    UpdateSpectateUI();
}

// The free camera stands between the last player and the first.
void GameUI::Spectate(int step) {
    if (MatchSession::Mode() == GameMode::CUP) {
        const Cup& cup = *Context::Instance()->cup;
        const int count = int(cup.spectateList.size());
        int index = -1;
        for (int n = 0; n < count; ++n) {
            if (spectateInfo && cup.spectateList[size_t(n)].playerId == spectateInfo->playerId) index = n;
        }
        // Must come before the modulo, which would otherwise divide by zero.
        if (count == 0) return;
        // Wraps around at both ends: with 5 players, index 0 and step -1 give (0 - 1 + 5) % 5 = 4.
        // If nobody known is watched, a step forward starts at the first and a step back at the
        // last.
        index = index < 0 ? (step > 0 ? 0 : count - 1) : (index + step + count) % count;
        return ChangeCupSpectate(cup.division, index);
    }
    const auto players = MatchRecord::GetPlayers(*Context::Instance());
    const int count = int(players.size()), followed = gameScreen->match->spectating->FollowedPlayerId;
    // Equals `count` when the followed id isn't among the players, which also holds for the free
    // camera's 0.
    int index = int(std::ranges::find(players, followed, &Player::playerId) - players.begin());
    if (followed == 0) {
        index = step > 0 ? 0 : count - 1;
    } else if (index == count) {  // who was followed has left
        // Forward begins anew at the first player; back gives -1, which ends at the free camera.
        index = step > 0 ? 0 : -1;
    } else {
        index += step;
    }
    // Stepping off either end lands on the free camera: with 3 players, index 2 and step 1 give 3,
    // so 0 is followed.
    Follow(index >= 0 && index < count ? players[size_t(index)].playerId : 0);
}

void GameUI::SpectateDivision(int step) {
    const Cup& cup = *Context::Instance()->cup;
    if (cup.divisionCount > 1) {
        // Divisions wrap around too: of 4, division 0 and step -1 give 3. The index -1 says that
        // no particular player is asked for.
        ChangeCupSpectate((cup.division + step + cup.divisionCount) % cup.divisionCount, -1);
    }
}

void GameUI::ChangeCupSpectate(int division, int index) {
    const Cup& cup = *Context::Instance()->cup;
    spectateInfo.reset();
    // The list at hand belongs to the current division, so an index means something only there.
    // For another division the info stays empty.
    if (index >= 0 && division == cup.division && size_t(index) < cup.spectateList.size()) {
        spectateInfo = cup.spectateList[size_t(index)];
    }
    UpdateCupUI(cup);
    UpdateSpectateUI();
    // Ends a request still waiting out its delay, so that each tap starts the wait afresh.
    cupSpectateChange.Stop();
    cupSpectateChange = Run(SendCupSpectate(division, index));
}

// Whoever taps on and on asks the server only for the last.
Routine GameUI::SendCupSpectate(int division, int index) {
    co_await RealSeconds(CUP_SPECTATE_DELAY);
    // Read again after the delay, since the record may have been replaced meanwhile. An index that
    // no longer fits sends 0.
    const auto& list = Context::Instance()->cup->spectateList;
    const bool isListed = index >= 0 && size_t(index) < list.size();
    gameScreen->match->SendCupSpectateMessage(division, isListed ? list[size_t(index)].playerId : 0);
}

}
