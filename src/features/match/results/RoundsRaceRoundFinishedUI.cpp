// After each round of a race in rounds: what every player has won, and when it goes on. After the last one it
// shows the teams, and leads to their new rating.
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/results/MatchExit.h"
#include "src/features/match/results/ResultChain.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/TeamRaceTeamItem.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// Shows the standings after a round, and after the last one the winning team. Open() takes the
// race from the context and starts ShowRound(), which reveals the rows and then waits for a flag.
// ShowEndRace() sets that flag and replaces the race, so it must come after Open(), which clears
// it. The frame opens the way on only when ShowRound() has ended, so between rounds there is none.
// OnClickNext() then leads to the menu or to the rating.
class RoundsRaceRoundFinishedUI final : public RoundsRaceRoundFinishedUIBase {
public:
    void Open() override;
    void Back() override { exit->OnClickHome(); }
    void ShowEndRace(const RoundsRace& value) override;
    void ShowEmote(int playerId, const std::string& emote) override;
    void OnClickNext();

    void OnCreate() override { teamPool.emplace(*teamContainer); }
    void Update() override;

private:
    DESCRIBED_PRIVATELY(RoundsRaceRoundFinishedUI)
    Routine ShowRound();
    void ShowTeams();
    void UpdateNextPhase();

    Ref<ResultFrame> frame;
    Ref<MatchExit> exit;
    Ref<AnimController> roundResultAnimController, raceEndAnimController, bottomAnimController;
    Ref<StandingsList> players;
    Ref<Object> teamContainer;
    Ref<Label> nextPhaseLabel;
    std::shared_ptr<const AudioPreset> winnerAudioPreset;

    // Filled in OnCreate(), because it needs the container that its items go into.
    std::optional<ItemPool<TeamRaceTeamItem, TeamRaceTeamItemData>> teamPool;
    // Null until the first Open(); what reads it relies on the page having been opened.
    std::shared_ptr<const RoundsRace> race;
    bool showEndRace = false;
};
DESCRIBE_DERIVED(
    RoundsRaceRoundFinishedUI, BaseUI, frame, exit, roundResultAnimController, raceEndAnimController,
    bottomAnimController, players, teamContainer, nextPhaseLabel, winnerAudioPreset, OnClickNext)
REGISTER_COMPONENT(RoundsRaceRoundFinishedUI)

void RoundsRaceRoundFinishedUI::Open() {
    BaseUI::Open();
    frame->Begin();
    race = Context::Instance()->roundsRace;
    showEndRace = false;
    // Rounds count from 0, so round 0 is announced as 1.
    frame->SetTitle(Localization::Get("round_x_complete", race->round + 1));
    roundResultAnimController->SetAnimationFinalState("Open");
    const StandingsList::Rows rows = Standings::Of(*race);
    players->Set(rows);
    // Position 0 is the first place. A row without a position, or with one below 0, doesn't
    // compare equal, so nobody jumps before there is a leader.
    if (!rows.empty() && rows.front().position == 0) frame->ShowWinner(rows.front().player);
    players->Hide();
    raceEndAnimController->object->SetActive(false);
    // Clears the teams of an earlier race; ShowTeams() fills the pool again.
    teamPool->Reset();
    bottomAnimController->object->SetActive(false);
    UpdateNextPhase();
    frame->LeadOnAfter(Run(ShowRound()));
    frame->PlayMusic(true);
}

void RoundsRaceRoundFinishedUI::ShowEndRace(const RoundsRace& value) {
    // A copy of its own, because the routine reads it in later frames, when the caller's reference
    // may no longer be valid.
    race = std::make_shared<RoundsRace>(value);
    showEndRace = true;
}

// Between two rounds it waits here until the game goes on and closes the page.
Routine RoundsRaceRoundFinishedUI::ShowRound() {
    RoutineHandle rows = players->Run(players->Reveal());
    co_await rows;
    // The flag may be set while rows are still being revealed. It is looked at only after this
    // pause, so the reveal is never cut short by the end of the race.
    co_await RealSeconds(0.5);
    bottomAnimController->PlayAnimation("Open");
    while (!showEndRace) co_await NextFrame();

    roundResultAnimController->PlayAnimation("Close", true);
    bottomAnimController->PlayAnimation("Close", true);
    // Gives the closing animations half a second before the teams take their place.
    co_await RealSeconds(0.5);
    ShowTeams();
    // The routine stays alive for three more seconds, which holds back the way on while the
    // winners are seen.
    co_await RealSeconds(3);
}

void RoundsRaceRoundFinishedUI::ShowTeams() {
    const std::vector<TeamRaceTeamItemData> teams = TeamRaceTeamItemData::Of(*race);
    const auto [winner, isDraw] = Standings::GetWinner(teams, race->queueType);
    // Three outcomes: a winning team by its id, a draw, or no winner at all.
    frame->SetTitle(
        winner ? Localization::Get("team_x_wins", winner->id)
               : Localization::Get(isDraw ? "draw" : "no_winner"));
    raceEndAnimController->PlayAnimation("Show");
    teamPool->Set(teams);
    if (winner && !winner->players.empty()) frame->ShowWinner(winner->players.front().player);
    Audio::PlaySound(winnerAudioPreset);
}

void RoundsRaceRoundFinishedUI::Update() {
    // The remaining time changes from frame to frame, but the text is only built while the label
    // can be seen. The test for an open page also keeps a null race from being read.
    if (IsOpen() && nextPhaseLabel->object->IsActiveInTree()) UpdateNextPhase();
}

void RoundsRaceRoundFinishedUI::UpdateNextPhase() {
    nextPhaseLabel->SetText(
        race->LastRound() ? Localization::Get("race_ends_in_x", MatchTexts::RemainingDuration())
                          : MatchTexts::NextRound(race->round));
}

void RoundsRaceRoundFinishedUI::ShowEmote(int playerId, const std::string& emote) {
    if (!EmoteBar::Exists(emote)) return;
    // The pool is empty until ShowTeams(), so an emote that comes during the standings finds no
    // row to show it.
    for (const auto& team : teamPool->GetActiveItems()) team->ShowEmote(playerId, emote);
}

void RoundsRaceRoundFinishedUI::OnClickNext() {
    if (!IsOpen()) return;
    Close();
    const RoundsRacePlayer* player = race->GetPlayerWithId(Context::Instance()->playerId);
    const RoundsRaceTeam* team = player ? race->GetTeamWithId(player->teamId) : nullptr;
    // Whoever only watched isn't found among the players and so has no team. They go to the menu,
    // as do other queues and teams without a rating result.
    if (race->queueType != QueueType::COMPETITIVE_2V2 || !team || !team->competitive2v2EventResult) {
        return Screens::Instance().OpenMenu();
    }
    std::string names;
    for (const RoundsRacePlayer& member : team->players) {
        // Two members give "A - B": the separator is left out while the text is still empty.
        names += (names.empty() ? "" : " - ") + member.displayName;
    }
    // This way doesn't pass through the menu, so the game is shut down here before the rating
    // pages open.
    GameScreen::Instance().ShutdownGame(nullptr);
    ResultChain::ShowRating(
        names, *team->competitive2v2EventResult, GetGameSettings()->competitive2v2EventLeagueSteps);
}

}
