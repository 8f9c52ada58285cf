/*
 * Shows who is being watched, and in a cup the division too, from the spectating state of the
 * match. Update reads that state anew; the click handlers only pass it a step of -1 or 1 and leave
 * the labels to the next Update.
 */
#include "src/features/match/hud/SpectateBar.h"

#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/FreeCameraZone.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SpectateBar)

namespace {

Spectating& Spectated() { return *GameScreen::Instance().match->spectating; }

std::string NameOfWatched() {
    if (MatchSession::Mode() == GameMode::CUP) {
        return Spectated().CupChoice ? Spectated().CupChoice->displayName : "";
    }
    // An id of 0 means that nobody is followed, the same condition under which Update shows the
    // free camera zone.
    if (Spectated().FollowedPlayerId == 0) return Localization::Get("free_camera");
    const auto players = MatchRecord::GetPlayers(*Context::Instance());
    const Player* player = FindBy(players, &Player::playerId, Spectated().FollowedPlayerId);
    // The followed player may be missing from the record; the name is then empty.
    return player ? player->displayName : "";
}

}

void SpectateBar::Update() {
    const bool isOn = Spectated().IsOn(), isCup = MatchSession::Mode() == GameMode::CUP;
    // Both switches come before the early return, so the bar and the free camera zone also go away
    // when watching ends.
    object->SetActive(isOn);
    freeCamera->Show(isOn && !isCup && Spectated().FollowedPlayerId == 0);
    if (!isOn) return;
    spectateDisplayNameLabel->SetText(NameOfWatched());
    spectateDivisionGo->SetActive(isCup);
    if (isCup) {
        // Divisions count from 0 but are shown from 1, so division 0 reads as 1.
        spectateDivisionLabel->SetText(
            Localization::Get("division_x", Context::Instance()->cup->division + 1));
    }
}

void SpectateBar::OnClickPrevPlayer() { Spectated().FollowNext(-1); }
void SpectateBar::OnClickNextPlayer() { Spectated().FollowNext(1); }
void SpectateBar::OnClickPrevDivision() { Spectated().FollowNextDivision(-1); }
void SpectateBar::OnClickNextDivision() { Spectated().FollowNextDivision(1); }

}
