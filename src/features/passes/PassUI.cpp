/*
 * Shows one of the player's purchasable passes as a list of steps, with a token bar above and a
 * repeatable reward at the end. Open picks the passes, and UpdateUI then draws everything from the
 * selected pass and the local inventory. It is called again after switching seasons and after
 * claims, refills and skips. Row numbers equal step numbers, which both the divider and the
 * scrolling rely on.
 */
#include "src/features/passes/PassUI.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(PassUI)

void PassUI::OnCreate() { rewardPool.emplace(*rewardContainer); }

void PassUI::Open() {
    const DataController& data = Session();
    passes = data.UserInventory->GetPurchasablePasses(data.SeasonNumber());
    // Returns before BaseUI::Open, as Shown needs at least one pass to point at.
    if (passes.empty()) return Log::Error("No passes to show");
    // The last entry is the one selected at first, and UpdateUI and OnClickPrevSeason both take it
    // for the newest.
    std::ranges::reverse(passes);
    selectedIndex = passes.size() - 1;
    BaseUI::Open();
    UpdateUI();
    ScrollToLastUnlocked();
}

UserPass& PassUI::Own() const { return Session().UserInventory->GetUserPass(Shown().season); }

// The result is used as a row index, so it has to stay within the steps: with a last step of 30, a
// stored 32 gives 30.
int PassUI::Step() const { return std::clamp(Own().step, 0, Shown().LastStep()); }

void PassUI::UpdateUI() {
    const Pass& pass = Shown();
    const DataController& data = Session();
    const bool isCurrent = pass.season == data.SeasonNumber(), isAtEnd = Step() == pass.LastStep();
    backgroundView->Initialize("pass_" + std::to_string(pass.backgroundFromSeason));
    titleLabel->SetText(Localization::Get(pass.names));
    if (isCurrent) {
        Countdown::Show(*endsInLabel, data.CurrentSeason->endDate, "ends_in_x");
    } else {
        endsInLabel->SetText(Localization::Get("previous_season"));
    }
    passBar->SetValue(pass, Step(), Own().tokens);
    prevSeasonButton->SetActive(passes.size() > 1);
    // The button names the pass it leads to, not the one on show.
    prevSeasonButtonLabel->SetText(
        Localization::Get(selectedIndex + 1 == passes.size() ? "previous_season" : "current_season"));

    std::vector<PassRewardItemData> rows;
    for (const PassStep& step : pass.steps) rows.push_back({int(rows.size()), pass.season, step});
    rewardPool->Set(rows);
    // Setting the rows can add children to the container, so the end piece is moved behind them
    // each time.
    endGo->SetChildIndex(int(endGo->Parent()->Children().size()));
    // At step 3 the divider goes to row 4, the one to be skipped to. At the last step there is no
    // such row, and the index would run past the list.
    if (!isAtEnd) rewardPool->GetActiveItems()[size_t(Step()) + 1]->ShowDivider();
    endRewardItem->Initialize(
        Constants::PASS_END_REWARD, isAtEnd && Own().tokens >= Constants::PASS_END_REWARD_TOKENS, !isAtEnd,
        false);
    endRewardDescriptionLabel->SetText(
        Localization::Get("extra_box_every_x_tokens", Constants::PASS_END_REWARD_TOKENS));
}

// Once the new rows are laid out.
Routine PassUI::Scroll() {
    // UpdateUI has only just set the rows; their positions are right after the next frame.
    co_await NextFrame();
    const Ref<PassRewardItem> row = rewardPool->GetActiveItems()[size_t(Step())];
    ScrollViewExtensions::ScrollToTransform(*scrollRect, *row->object, true);
}

void PassUI::OnClickPrevSeason() {
    const size_t last = passes.size() - 1;
    // Switches between the two newest passes: with two of them the index goes from 1 to 0 and
    // back. It needs at least two, which is why UpdateUI hides the button for a single one.
    selectedIndex = selectedIndex == last ? last - 1 : selectedIndex + 1;
    UpdateUI();
    ScrollToLastUnlocked();
}

void PassUI::OnClickClaimEndReward() {
    const bool isReady =
        Own().step >= Shown().LastStep() && Own().tokens >= Constants::PASS_END_REWARD_TOKENS;
    if (!isReady) return ShowToast("more_tokens_required");
    ClaimEndReward(Shown().season);
}

void PassUI::ClaimEndReward(int season) {
    InventoryService::ClaimPassEndReward(
        season, WhenAnswered(
                    [=, this] { ClaimEndReward(season); },
                    [=, this](std::shared_ptr<Reward> reward) {
                        UserPass& own = Session().UserInventory->GetUserPass(season);
                        // Only the price of one reward is taken. If it were 500, a player with 620
                        // would keep 120 towards the next one, and one with 1000 could claim again
                        // at once.
                        own.tokens -= Constants::PASS_END_REWARD_TOKENS;
                        RevealReward(reward);
                        // The dialog may have been closed while the server was answering.
                        if (IsOpen()) UpdateUI();
                        Analytics::LogEvent(
                            Analytics::EVENT_CLAIM_PASS_END_REWARD,
                            {{"season", season}, {"days", own.GetDays(ServerTime::Now())}});
                    }));
}

}
