// How far a team that survives together has come: its time, and what each player has done for the others.
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

// Shows how a team survival race ended. Open() reads the race from the context and derives from
// its state whether the team made it, which decides the title, the time, the jumping winner and
// the cheering. The player rows are set and hidden at once, and ShowPlayers() reveals them. The
// frame opens the way on after that routine.
class TeamSurvivalRaceFinishedUI final : public TeamSurvivalRaceFinishedUIBase {
public:
    void Open() override;
    void Back() override {}
    void ShowEmote(int playerId, const std::string& emote) override;
    void OnClickNext();

private:
    DESCRIBED_PRIVATELY(TeamSurvivalRaceFinishedUI)
    Routine ShowPlayers();

    Ref<ResultFrame> frame;
    Ref<Label> timeLabel;
    Ref<StandingsList> players;
};
DESCRIBE_DERIVED(TeamSurvivalRaceFinishedUI, BaseUI, frame, timeLabel, players, OnClickNext)
REGISTER_COMPONENT(TeamSurvivalRaceFinishedUI)

void TeamSurvivalRaceFinishedUI::Open() {
    BaseUI::Open();
    frame->Begin();
    const TeamSurvivalRace& race = *Context::Instance()->teamSurvivalRace;
    // Only the state ENDED counts as a success; a page opened in another state says "eliminated".
    const bool isWon = race.state == TeamSurvivalRaceState::ENDED;
    frame->SetTitle(Localization::Get(isWon ? "race_complete" : "eliminated"));
    frame->SetLevel(MatchTexts::LevelTitle(GameScreen::Instance().LevelData.get()));
    // A time is shown only for a completed race. The text is set regardless, but stays hidden
    // after a defeat.
    timeLabel->object->SetActive(isWon);
    timeLabel->SetText(StringUtils::GetRunTimeString(race.time));
    const StandingsList::Rows rows = Standings::Of(race);
    players->Set(rows);
    // Must follow Set(), which brings the rows, and come before the routine that reveals them.
    players->Hide();
    frame->LeadOnAfter(Run(ShowPlayers()));
    const bool isPlayer = GameScreen::Instance().match->IsPlayer();
    // Whoever played sees their own character jump, not the first of the list.
    if (isWon && isPlayer) frame->ShowWinner(*Session().User);
    // Someone who watches has no character in the race, so the first row stands in. With no rows,
    // nobody jumps.
    if (isWon && !isPlayer && !rows.empty()) frame->ShowWinner(rows.front().player);
    frame->PlayMusic(isWon);
}

Routine TeamSurvivalRaceFinishedUI::ShowPlayers() {
    RoutineHandle rows = players->Run(players->Reveal());
    co_await rows;
    // Half a second after the last row before the way on opens.
    co_await RealSeconds(0.5);
}

void TeamSurvivalRaceFinishedUI::ShowEmote(int playerId, const std::string& emote) {
    if (EmoteBar::Exists(emote)) players->ShowEmote(playerId, emote);
}

void TeamSurvivalRaceFinishedUI::OnClickNext() {
    // A click that arrives after the page has closed is ignored.
    if (IsOpen()) Screens::Instance().OpenMenu();
}

}
