#include "src/features/match/results/CupNextStep.h"

#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

REGISTER_COMPONENT(CupNextStep)

void CupNextStep::Show(bool isPlaying, bool canSpectate) {
    nextRoundGo->SetActive(isPlaying);
    buttonsGo->SetActive(!isPlaying);
    spectateButton->SetActive(canSpectate);
    if (isPlaying) UpdateNextRound();
}

void CupNextStep::Update() {
    if (nextRoundGo->IsActiveInTree()) UpdateNextRound();
}

// Whoever is out may have let rounds pass since the page was opened.
void CupNextStep::UpdateNextRound() {
    if (const auto& cup = Context::Instance()->cup)
        nextRoundLabel->SetText(MatchTexts::NextRound(cup->round));
}

void CupNextStep::OnClickSpectate() {
    GameScreen::Instance().match->SendCupSpectateMessage(Context::Instance()->cup->division, 0);
    Show(true, true);
}

void CupNextStep::OnClickMenu() { Screens::Instance().OpenMenu(); }

}
