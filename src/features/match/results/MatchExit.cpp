/*
 * Shows Home and the sign for a lost connection while the match goes on, judging by its phase and
 * the state of its cup.
 */
#include "src/features/match/results/MatchExit.h"

#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/results/CupNextStep.h"

namespace Brastel {

REGISTER_COMPONENT(MatchExit)

namespace {

// Afterwards the page leads on by itself, and nobody needs the server any more.
bool GoesOn() {
    const MatchPhase phase = MatchRecord::GetPhase();
    const auto& cup = Context::Instance()->cup;
    // BETWEEN counts as going on unless there is a cup and it is over.
    return phase == MatchPhase::RUNNING ||
           (phase == MatchPhase::BETWEEN && !(cup && CupNextStep::IsOver(*cup)));
}

}

void MatchExit::Update() {
    homeButton->SetActive(GoesOn());
    lostConnectionGo->SetActive(GoesOn() && !GameScreen::Instance().match->IsConnected());
}

void MatchExit::OnClickHome() {
    // Asks again, as the phase may have changed since the last Update.
    if (GoesOn()) GameUI::Leave(GameScreen::Instance());
}

}
