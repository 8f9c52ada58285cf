// The result of a race. The winner jumps first, the rows come one by one, then the emotes and the way on: to
// a new league if there is one, and to what the race has brought.
#include <algorithm>

#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/results/ResultChain.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/levels/RunData.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Heights of a row: four high ones take 384 together, five low ones 310.
constexpr float HIGH_ROW = 96, LOW_ROW = 62;
constexpr size_t MOST_HIGH_ROWS = 4;

}

// Open fills the list from the race and then either plays the result through ShowResults or puts
// up its final state at once. Both ways end with clicks on players allowed and the frame leading
// on. The race is held here for the emotes, the replays and the choice of the next page.
class RaceFinishedUI final : public RaceFinishedUIBase {
public:
    void Open(bool animate) override;
    void Back() override {}
    void ShowEmote(int playerId, const std::string& emote) override;
    void OnClickNext();

private:
    DESCRIBED_PRIVATELY(RaceFinishedUI)
    Routine ShowResults(RoutineHandle jump);
    void ViewReplay(const RacePlayerItemData& data);

    Ref<ResultFrame> frame;
    Ref<StandingsList> players;
    Ref<AnimController> unfairRaceAnimController;

    std::shared_ptr<Race> race;
    bool isUnfair = false;
};
DESCRIBE_DERIVED(RaceFinishedUI, BaseUI, frame, players, unfairRaceAnimController, OnClickNext)
REGISTER_COMPONENT(RaceFinishedUI)

void RaceFinishedUI::Open(bool animate) {
    BaseUI::Open();
    frame->Begin();
    race = Context::Instance()->race;
    players->object->SetActive(true);
    players->Set(Standings::Of(*race));
    // Takes away the handler of an earlier opening, so that clicks do nothing until the results
    // stand.
    players->onClickPlayer = nullptr;
    const float height = players->Items().size() > MOST_HIGH_ROWS ? LOW_ROW : HIGH_ROW;
    for (const auto& item : players->Items()) {
        for (Object* part : {item->object, item->object->Children().front()})  // the tile of its place, too
            Rectangle::Of(*part)->SetHeight(height);
    }
    isUnfair = std::ranges::any_of(players->Items(), [](const auto& item) { return item->Data.unfairRace; });

    // Sorts a copy, which leaves the order in the shared race as it is. The sort is stable, so
    // players with equal values keep their order.
    std::vector<RacePlayer> sorted = race->players;
    std::ranges::stable_sort(sorted, {}, &RacePlayer::GetSortValue);
    const auto [winner, isDraw] = Standings::GetWinner(sorted, race->queueType);
    frame->SetTitle(
        winner ? Localization::Get("x_wins", winner->displayName)
               : Localization::Get(isDraw ? "draw" : "no_winner"));
    frame->SetLevel(MatchTexts::LevelTitle(GameScreen::Instance().LevelData.get(), "by_x"));
    unfairRaceAnimController->object->SetActive(false);

    if (animate) {
        players->Hide();
        // Without a winner there is no jump to wait for, so the list is active from the start,
        // with its rows still hidden.
        players->object->SetActive(!winner);  // nothing stands before the jump
        frame->LeadOnAfter(Run(ShowResults(winner ? frame->ShowWinner(*winner) : RoutineHandle())));
    } else {
        if (winner) frame->ShowWinnerStanding(*winner);
        if (isUnfair) unfairRaceAnimController->SetAnimationFinalState("Open");
        players->onClickPlayer = [this](const RacePlayerItemData& data) { ViewReplay(data); };
        frame->LeadOn(false);
    }
    frame->PlayMusic(winner != nullptr);
}

// Waits for the jump, or for an empty handle if nobody has won, then for the rows. The sign for an
// unfair race follows them, and clicks on players are allowed last.
Routine RaceFinishedUI::ShowResults(RoutineHandle jump) {
    co_await jump;
    players->object->SetActive(true);
    RoutineHandle rows = players->Run(players->Reveal());
    co_await rows;
    if (isUnfair) {
        unfairRaceAnimController->PlayAnimation("Open");
        co_await RealSeconds(0.3);
    }
    co_await RealSeconds(0.5);
    players->onClickPlayer = [this](const RacePlayerItemData& data) { ViewReplay(data); };
}

void RaceFinishedUI::ShowEmote(int playerId, const std::string& emote) {
    if (!EmoteBar::Exists(emote)) return;
    // Notes the emote in the race as well as in the list, since the race is shared with the
    // context and outlasts the rows. An id that is not in the race changes nothing there.
    if (RacePlayer* player = race->GetPlayerWithId(playerId)) player->emote = emote;
    players->ShowEmote(playerId, emote);
}

void RaceFinishedUI::ViewReplay(const RacePlayerItemData& data) {
    // Without the id of a run there is nothing to load.
    if (data.runId.empty()) return;
    // The callback holds the race and the player's id by value and not the page, because loading
    // may end after the page has closed or the row's data is gone.
    ReplayLoaderController::Instance().LoadReplay(
        race->levelId, race->levelVersion, data.runId,
        [race = race, playerId = data.player.playerId](
            ReplayLoaderResult result, const std::string& path, std::exception_ptr exception) {
            const RacePlayer* player = race->GetPlayerWithId(playerId);
            // A player who can't be found in the race is treated like a failed load, as the run is
            // built from that player.
            if (result != ReplayLoaderResult::SUCCESS || !player) {
                return ErrorHandler::HandleReplayLoaderError(result, exception);
            }
            const Context& current = *Context::Instance();
            // The replay gets a context of its own instead of a change to the current one: the
            // same player, server and token, but with an origin that marks a race already ended,
            // and with the race that was captured.
            auto context = std::make_shared<Context>();
            context->origin = ContextOrigin::ENDED_RACE_GAME;
            context->playerId = current.playerId;
            context->webSocketUrl = current.webSocketUrl;
            context->token = current.token;
            context->race = race;
            Screens::Instance().OpenReplay(
                std::make_shared<RunData>(*race, *player, path), GameScreen::Instance().LevelData, context);
            Analytics::LogEvent(Analytics::EVENT_VIEW_RACE_RUNS);
        });
}

void RaceFinishedUI::OnClickNext() {
    if (!IsOpen()) return;
    Close();
    const RacePlayer* player = race->GetPlayerWithId(Context::Instance()->playerId);
    const std::string& name = Session().User->displayName;
    // The type of the queue decides which result counts. A rated race looks at the event result
    // alone, and others look at the ordinary one. If the player is not in the race or that result
    // is absent, the way leads to the menu.
    if (race->queueType == QueueType::COMPETITIVE_1V1) {
        if (player && player->competitive1v1EventResult) {
            return ResultChain::ShowRating(
                name, *player->competitive1v1EventResult, GetGameSettings()->competitive1v1EventLeagueSteps);
        }
    } else if (player && player->result) {
        return ResultChain::ShowReward(name, *player->result);
    }
    Screens::Instance().OpenMenu();
}

}
