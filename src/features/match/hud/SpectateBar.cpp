#include "src/features/match/hud/SpectateBar.h"

#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/FreeCameraZone.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SpectateBar)

namespace {

Spectating& Watched() { return *GameScreen::Instance().match->spectating; }

std::string NameOfWatched() {
    if (MatchSession::Mode() == GameMode::CUP) {
        return Watched().CupChoice ? Watched().CupChoice->displayName : "";
    }
    if (Watched().FollowedPlayerId == 0) return Localization::Get("free_camera");
    const auto players = MatchRecord::GetPlayers(*Context::Instance());
    const Player* player = FindBy(players, &Player::playerId, Watched().FollowedPlayerId);
    return player ? player->displayName : "";
}

}

void SpectateBar::Update() {
    const bool isOn = Watched().IsOn(), isCup = MatchSession::Mode() == GameMode::CUP;
    object->SetActive(isOn);
    freeCamera->Show(isOn && !isCup && Watched().FollowedPlayerId == 0);
    if (!isOn) return;
    spectateDisplayNameLabel->SetText(NameOfWatched());
    spectateDivisionGo->SetActive(isCup);
    if (isCup) {
        spectateDivisionLabel->SetText(
            Localization::Get("division_x", Context::Instance()->cup->division + 1));
    }
}

void SpectateBar::OnClickPrevPlayer() { Watched().FollowNext(-1); }
void SpectateBar::OnClickNextPlayer() { Watched().FollowNext(1); }
void SpectateBar::OnClickPrevDivision() { Watched().FollowNextDivision(-1); }
void SpectateBar::OnClickNextDivision() { Watched().FollowNextDivision(1); }

}
