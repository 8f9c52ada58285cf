#include "src/features/match/results/CupNextStep.h"

#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchTexts.h"

namespace Brastel {

REGISTER_COMPONENT(CupNextStep)

void CupNextStep::Show(std::shared_ptr<const Cup> value, bool isPlaying, bool canSpectate) {
    cup = std::move(value);
    nextRoundGo->SetActive(isPlaying);
    buttonsGo->SetActive(!isPlaying);
    spectateButton->SetActive(canSpectate);
    if (isPlaying) UpdateNextRound();
}

void CupNextStep::Update() {
    if (cup && nextRoundGo->IsActiveInTree()) UpdateNextRound();
}

void CupNextStep::UpdateNextRound() { nextRoundLabel->SetText(MatchTexts::NextRound(cup->round)); }

void CupNextStep::OnClickSpectate() {
    GameScreen::Instance().match->SendCupSpectateMessage(cup->division, 0);
    Show(cup, true, true);
}

void CupNextStep::OnClickMenu() { Screens::Instance().OpenMenu(); }

}
