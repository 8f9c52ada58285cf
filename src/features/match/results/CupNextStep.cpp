/*
 * Picks the buttons for the time between rounds from the cup record, again in every frame, so a
 * change of the record shows without any event. A player still in the cup sees the next round,
 * others may watch or leave, and when the cup is over only the menu remains. Clicks don't change
 * the buttons themselves.
 */
#include "src/features/match/results/CupNextStep.h"

#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

REGISTER_COMPONENT(CupNextStep)

bool CupNextStep::IsOver(const Cup& cup) {
    return cup.state == CupState::ENDED || (cup.state == CupState::ROUND_END && cup.lastRound);
}

void CupNextStep::Update() {
    const auto& cup = Context::Instance()->cup;
    if (!cup || !object->GetInParents<BaseUI>()->IsOpen()) return;  // it fades while the next round begins
    const bool isOver = IsOver(*cup);
    // A player whose division has ended counts as no longer playing. Someone who already watches
    // therefore sees both the next round and the menu button.
    const bool isPlaying = cup->IsPlaying() && !cup->IsDivisionEnded();
    nextRoundGo->SetActive(!isOver && (isPlaying || cup->spectating));
    spectateButton->SetActive(!isOver && !isPlaying && !cup->spectating);
    menuButton->SetActive(isOver || !isPlaying);
    if (nextRoundGo->IsActive()) nextRoundLabel->SetText(MatchTexts::NextRound(cup->round));
}

void CupNextStep::OnClickSpectate() {
    GameScreen::Instance().match->SendCupSpectateMessage(Context::Instance()->cup->division, 0);
}

void CupNextStep::OnClickMenu() { Screens::Instance().OpenMenu(); }

}
