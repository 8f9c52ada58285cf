/*
 * Switches between two states: a line about the next round for those still playing, refreshed each
 * frame while it is visible, and the buttons to watch or leave for the others.
 */
#include "src/features/match/CupWayOn.h"

#include "src/client/session/Screens.h"
#include "src/features/match/MatchTexts.h"
#include "src/features/match/GameScreen.h"

namespace Brastel {

REGISTER_COMPONENT(CupWayOn)

void CupWayOn::Show(std::shared_ptr<const Cup> value, bool isPlaying, bool canSpectate) {
    cup = std::move(value);
    nextRoundGo->SetActive(isPlaying);
    buttonsGo->SetActive(!isPlaying);
    spectateButton->SetActive(canSpectate);
    if (isPlaying) UpdateNextRound();
}

void CupWayOn::Update() {
    // There is no cup before the first Show.
    if (cup && nextRoundGo->IsActiveInTree()) UpdateNextRound();
}

void CupWayOn::UpdateNextRound() {
    nextRoundLabel->SetText(MatchTexts::NextRound(cup->round));
}

// The line is opened anew, and the server then takes the player for one who watches.
void CupWayOn::OnClickSpectate() {
    GameScreen::Instance().match->Reconnect();
    Show(cup, true, true);
}

void CupWayOn::OnClickMenu() { Screens::Instance().OpenMenu(); }

}
