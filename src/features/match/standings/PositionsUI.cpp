// Who stands where while the match goes on: a panel at the edge of the game, one for each mode. Whoever only
// watches chooses in it whom to follow.
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

namespace {

// Serves as the common base of the standings panels, one for each mode. A mode's Open() turns its
// race from the context into rows and passes them to Show(), and later updates give the list new
// rows. A click on a row ends in Choose(), which by default lets a spectator follow that player
// and closes the panel. The cup replaces that step with a message to the server.
template <class Base>
class PositionsUI : public Base {
public:
    Ref<StandingsList> players;

protected:
    void Show(const StandingsList::Rows& rows) {
        // Named with its class on purpose: a plain Open() would call the mode's override, which
        // calls Show() again without end.
        BaseUI::Open();
        players->Set(rows);
        // Goes through the virtual Choose(), so the cup's own version is reached from here too.
        // The lambda holds a bare this and must not be called once the panel is gone.
        players->onClickPlayer = [this](const RacePlayerItemData& data) { Choose(data.player.playerId); };
    }
    virtual void Choose(int playerId) {
        // For someone who plays, a click does nothing and the panel stays open.
        if (!Context::Instance()->spectator) return;
        GameScreen::Instance().match->spectating->Follow(playerId);
        BaseUI::Close();
    }
};

}

class PracticePositionsUI final : public PositionsUI<PracticePositionsUIBase> {
public:
    void Open() override { Show(Standings::Of(*Context::Instance()->practice)); }
    // Uses the record it is given, while Open() has to take it from the context.
    void UpdatePracticeUI(const Practice& practice) override { players->Follow(Standings::Of(practice)); }
};
DESCRIBE_DERIVED(PracticePositionsUI, BaseUI, players)
REGISTER_COMPONENT(PracticePositionsUI)

class RacePositionsUI final : public PositionsUI<RacePositionsUIBase> {
public:
    void Open() override { Show(Standings::Of(*Context::Instance()->race)); }
    void UpdateRaceUI(const Race& race) override { players->Follow(Standings::Of(race)); }
};
DESCRIBE_DERIVED(RacePositionsUI, BaseUI, players)
REGISTER_COMPONENT(RacePositionsUI)

class TeamRacePositionsUI final : public PositionsUI<TeamRacePositionsUIBase> {
public:
    void Open() override { Show(Standings::Of(*Context::Instance()->teamRace)); }
    void UpdateRaceUI(const TeamRace& race) override { players->Follow(Standings::Of(race)); }
};
DESCRIBE_DERIVED(TeamRacePositionsUI, BaseUI, players)
REGISTER_COMPONENT(TeamRacePositionsUI)

class TeamSurvivalRacePositionsUI final : public PositionsUI<TeamSurvivalRacePositionsUIBase> {
public:
    void Open() override { Show(Standings::Of(*Context::Instance()->teamSurvivalRace)); }
    // This update brings no record along, so the rows are made afresh from the context.
    void UpdateUI() override { players->Set(Standings::Of(*Context::Instance()->teamSurvivalRace)); }
};
DESCRIBE_DERIVED(TeamSurvivalRacePositionsUI, BaseUI, players)
REGISTER_COMPONENT(TeamSurvivalRacePositionsUI)

class CupPositionsUI final : public PositionsUI<CupPositionsUIBase> {
public:
    void Open() override { Show(Rows()); }
    void UpdateUI() override { players->Set(Rows()); }

private:
    // Shared by Open() and UpdateUI(), so both list the same top players of the cup.
    static StandingsList::Rows Rows() {
        const Cup& cup = *Context::Instance()->cup;
        return Standings::Of(cup, cup.topPlayers);
    }
    // The server decides whom one may watch.
    void Choose(int playerId) override {
        const Cup& cup = *Context::Instance()->cup;
        // The cup has its own mark for watching, which is asked here instead of the context's
        // spectator. Without it the click is dropped and the panel stays open.
        if (!cup.spectating) return;
        GameScreen::Instance().match->SendCupSpectateMessage(cup.division, playerId);
        Close();
    }
};
DESCRIBE_DERIVED(CupPositionsUI, BaseUI, players)
REGISTER_COMPONENT(CupPositionsUI)

}
