// After a run of one's own while the others still race: what it has brought, who stands where by now, and how
// much time is left for another try.
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/RunResult.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/results/MatchExit.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// The part the three pages share. Each page picks its record from the Context and hands the rows
// to Show; later changes go straight to players, while the timer runs by itself in Update. Members
// of Base are reached with this->, since names from a dependent base aren't found otherwise.
template <class Base>
class AttemptPage : public Base {
public:
    void Back() override { exit->OnClickHome(); }
    void OnClickRestart() override {
        GameScreen& screen = GameScreen::Instance();
        // Restarting needs a running match: once Running is false, the page stays as it is.
        if (!this->IsOpen() || !screen.Running) return;
        this->Close();
        // The display is opened before the restart, which resets it.
        Dialogs::Get<GameUI>().Open(screen);
        screen.Restart();
    }
    void Update() override {
        if (this->IsOpen()) UpdateTimer();
    }

    Ref<RunResult> result;
    Ref<StandingsList> players;
    Ref<Label> timerLabel;
    Ref<MatchExit> exit;

protected:
    void Show(const StandingsList::Rows& rows) {
        // Named in full, because the pages override Open to call Show: a virtual call would
        // recurse without end.
        BaseUI::Open();
        UpdateTimer();
        result->Show(GameScreen::Instance());
        players->Set(rows);
    }

private:
    // Once a second: the text is put together anew.
    void UpdateTimer() {
        const int64_t seconds = MatchTexts::RemainingSeconds();
        // At 60 frames a second the text is built about once in 60 calls. The test for an empty
        // label writes the first text even if the number happens to be the one last shown.
        if (seconds == shownSeconds && !timerLabel->Text().empty()) return;
        shownSeconds = seconds;
        timerLabel->SetText(Localization::Get("x_to_improve_your_time", MatchTexts::RemainingTime()));
    }
    int64_t shownSeconds = -1;
};

}

class RaceLevelFinishedUI final : public AttemptPage<RaceLevelFinishedUIBase> {
public:
    // The race must be set in the Context by the time the page opens.
    void Open() override { Show(Standings::Of(*Context::Instance()->race)); }
    void UpdateRaceUI(const Race& race) override { players->Follow(Standings::Of(race)); }
};
DESCRIBE_DERIVED(RaceLevelFinishedUI, BaseUI, result, players, timerLabel, exit, OnClickRestart)
REGISTER_COMPONENT(RaceLevelFinishedUI)

class TeamRaceLevelFinishedUI final : public AttemptPage<TeamRaceLevelFinishedUIBase> {
public:
    void Open() override { Show(Standings::Of(*Context::Instance()->teamRace)); }
    void UpdateRaceUI(const TeamRace& race) override { players->Follow(Standings::Of(race)); }
};
DESCRIBE_DERIVED(TeamRaceLevelFinishedUI, BaseUI, result, players, timerLabel, exit, OnClickRestart)
REGISTER_COMPONENT(TeamRaceLevelFinishedUI)

class CupLevelFinishedUI final : public AttemptPage<CupLevelFinishedUIBase> {
public:
    void Open() override {
        const Cup& cup = *Context::Instance()->cup;
        Show(Standings::Of(cup, cup.topPlayers));
        Standings::ShowOwnBelow(cup.topPlayers, *localPlayerItem, cup);
    }
    // The list holds cup.topPlayers, so the player's own row is handled apart and has to be
    // refreshed together with it.
    void UpdateUI() override {
        const Cup& cup = *Context::Instance()->cup;
        players->Set(Standings::Of(cup, cup.topPlayers));
        Standings::ShowOwnBelow(cup.topPlayers, *localPlayerItem, cup);
    }

    Ref<RacePlayerItem> localPlayerItem;
};
DESCRIBE_DERIVED(
    CupLevelFinishedUI, BaseUI, result, players, timerLabel, exit, localPlayerItem, OnClickRestart)
REGISTER_COMPONENT(CupLevelFinishedUI)

}
