// The end of a cup's qualification: who was the fastest, and whether the player goes on.
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/results/MatchExit.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// Open fills everything and puts it in its hidden state, then ShowResult reveals it step by step.
// The frame gets that routine's handle and leads on after it.
class CupQualificationFinishedUI final : public CupQualificationFinishedUIBase {
public:
    void Open() override;
    // Going back means the same as the home button.
    void Back() override { exit->OnClickHome(); }

private:
    DESCRIBED_PRIVATELY(CupQualificationFinishedUI)
    Routine ShowResult();

    Ref<ResultFrame> frame;
    Ref<MatchExit> exit;
    Ref<StandingsList> players;
    Ref<AnimController> localAnimController;
    Ref<Label> divisionLabel;
    Ref<RacePlayerItem> localPlayerItem;
};
DESCRIBE_DERIVED(
    CupQualificationFinishedUI, BaseUI, frame, exit, players, localAnimController, divisionLabel,
    localPlayerItem)
REGISTER_COMPONENT(CupQualificationFinishedUI)

void CupQualificationFinishedUI::Open() {
    BaseUI::Open();
    frame->Begin();
    // Holds the record, so all parts of the screen are filled from the same one.
    const std::shared_ptr<const Cup> cup = Context::Instance()->cup;
    const bool isPlaying = cup->IsPlaying();
    players->Set(Standings::Of(*cup, cup->topPlayers));
    // The rows are set first and then hidden, ready for Reveal.
    players->Hide();
    localAnimController->SetAnimationInitialState("Open");
    // Divisions count from zero, so division 0 is shown as 1.
    divisionLabel->SetText(
        isPlaying ? Localization::Get("you_joined_division_x", cup->division + 1)
                  : Localization::Get("you_have_been_eliminated"));
    localPlayerItem->Initialize(Standings::OfLocalPlayer(*cup));
    frame->LeadOnAfter(Run(ShowResult()));
    frame->PlayMusic(true);
}

Routine CupQualificationFinishedUI::ShowResult() {
    co_await RealSeconds(0.5);
    // Reveal runs on the list itself; waiting for its handle keeps the player's own result back
    // until the last row is there.
    RoutineHandle rows = players->Run(players->Reveal());
    co_await rows;
    co_await RealSeconds(1);
    localAnimController->PlayAnimation("Open");
    // Leaves the result on screen for a moment, since the frame leads on when this routine ends.
    co_await RealSeconds(1);
}

}
