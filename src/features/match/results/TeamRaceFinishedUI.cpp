// The result of a race of teams: each team with its players, the emotes, and the way back to the menu.
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/TeamRaceTeamItem.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// Shows the result of a team race. Open() reads the race from the context, finds the winning team,
// and fills the title, the level name and the team rows in one go. The way on follows after a
// short pause, and OnClickNext() closes the page and returns to the menu. Emotes that arrive
// meanwhile go both to the rows and into the race record.
class TeamRaceFinishedUI final : public TeamRaceFinishedUIBase {
public:
    void Open() override { Open(GameScreen::Instance().LevelData.get()); }
    void Open(const LevelData* level) override;
    void Back() override {}
    void ShowEmote(int playerId, const std::string& emote) override;
    void OnClickNext();

    // The pool needs the container, so it can't be made before the page has its references.
    void OnCreate() override { teamPool.emplace(*teamContainer); }

private:
    DESCRIBED_PRIVATELY(TeamRaceFinishedUI)
    static Routine Breathe() { co_await RealSeconds(0.5); }

    Ref<ResultFrame> frame;
    Ref<Object> teamContainer;

    std::optional<ItemPool<TeamRaceTeamItem, TeamRaceTeamItemData>> teamPool;
};
DESCRIBE_DERIVED(TeamRaceFinishedUI, BaseUI, frame, teamContainer, OnClickNext)
REGISTER_COMPONENT(TeamRaceFinishedUI)

void TeamRaceFinishedUI::Open(const LevelData* level) {
    BaseUI::Open();
    frame->Begin();
    const TeamRace& race = *Context::Instance()->teamRace;
    const std::vector<TeamRaceTeamItemData> teams = TeamRaceTeamItemData::Of(race);
    const auto [winner, isDraw] = Standings::GetWinner(teams, race.queueType);
    // No winner means either a draw or a race that nobody won, and the title tells them apart.
    frame->SetTitle(
        winner ? Localization::Get("team_x_wins", winner->id)
               : Localization::Get(isDraw ? "draw" : "no_winner"));
    frame->SetLevel(MatchTexts::LevelTitle(level, "by_x"));
    teamPool->Set(teams, true);
    // The first player in the winning team's list jumps for it; a team without players leaves the
    // title alone to tell the result.
    if (winner && !winner->players.empty()) frame->ShowWinner(winner->players.front().player);
    frame->LeadOnAfter(Run(Breathe()));
    // The crowd cheers only if a team has won; the music plays in either case.
    frame->PlayMusic(winner != nullptr);
}

void TeamRaceFinishedUI::ShowEmote(int playerId, const std::string& emote) {
    if (!EmoteBar::Exists(emote)) return;
    // Kept in the session's race too, so it isn't only played on this page. An id that isn't in
    // the race changes nothing there.
    if (TeamRacePlayer* player = Context::Instance()->teamRace->GetPlayerWithId(playerId))
        player->emote = emote;
    for (const auto& team : teamPool->GetActiveItems()) team->ShowEmote(playerId, emote);
}

void TeamRaceFinishedUI::OnClickNext() {
    if (!IsOpen()) return;
    Close();
    Screens::Instance().OpenMenu();
}

}
