/*
 * Draws one step of a pass and handles claiming, refilling and skipping from it. A click is first
 * checked against the local inventory, then sent to InventoryService; when the answer succeeds,
 * the same change is made to the local UserPass and the open PassUI is drawn anew. Refilling also
 * depends on an end date in LocalData, written when the free reward is claimed. The answers work
 * on season and index values taken before the call, because redrawing can give this row another
 * step.
 */
#include "src/features/passes/PassRewardItem.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/passes/PassUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(PassRewardItem)

namespace {

using enum ClaimableRewardType;

// Where the row may show another step by now: all is drawn anew.
void Refresh(bool scroll) {
    // The pass dialog may have been closed before the answer came; the inventory is already
    // changed by then, so there is just nothing to draw.
    auto* pass = dynamic_cast<PassUI*>(Dialogs::FindOpen<PassUIBase>());
    if (!pass) return;
    pass->UpdateUI();
    if (scroll) pass->ScrollToLastUnlocked();
}

// The key is that of the time for which it can be done.
void Refill(int season, int index, const std::string& key) {
    InventoryService::RefillPassReward(
        season, index,
        WhenAnswered(
            [=] { Refill(season, index, key); },
            [=] {
                UserPass& own = Session().UserInventory->GetUserPass(season);
                // Taking the step out of the claimed ones makes its free reward claimable again.
                // Listing it as refilled keeps CanRefill false after the second claim, so a step
                // is refilled once at most.
                std::erase(own.freeStepsClaimed, index);
                own.freeStepsRefilled.push_back(index);
                LocalData::Instance().passRefillEndDates.Remove(key);
                LocalData::Save();
                AdController::Instance().ConfirmAdReward(RewardedAdContext::REFILL_PASS_REWARD);
                Refresh(false);
                Analytics::LogEvent(Analytics::EVENT_REFILL_PASS_REWARD);
            }));
}

}

UserPass& PassRewardItem::Own() const { return Session().UserInventory->GetUserPass(Data.season); }

// Reads the inventory at each call, so a claim or refill shows as soon as the lists there have
// changed.
bool PassRewardItem::IsClaimed(bool paid) const {
    return Contains(paid ? Own().paidStepsClaimed : Own().freeStepsClaimed, Data.index);
}

// --- What it shows

void PassRewardItem::Initialize(const PassRewardItemData& data) {
    // A pooled row can still be running the countdown of the step it showed before; that would go
    // on writing to the button of the new one.
    StopRoutines();
    Data = data;
    const bool isReached = Own().step >= Data.index;
    stepLabel->SetText(std::to_string(Data.index));
    for (const Ref<Object>& part : fillObjects) part->SetActive(isReached);
    paidRewardItem->Initialize(Data.step.paidReward, isReached && !IsClaimed(true), false, IsClaimed(true));
    // While it can be refilled the time that is left stands in the place of the tick.
    freeRewardItem->Initialize(
        Data.step.freeReward, isReached && !IsClaimed(false), false, IsClaimed(false) && !CanRefill());
    freeRewardRefillButton->SetActive(CanRefill());
    // The countdown runs just while a refill is open, and itself puts the tick back when the time
    // is over.
    if (CanRefill()) Run(CountDown());
    // Rows start without the divider; PassUI::UpdateUI switches it on for a single row after all
    // have been set.
    dividerGo->SetActive(false);
}

// The same button skips with an ad while free skips are left, and for diamonds otherwise. The
// label here and the branch in OnClickSkip test the same condition and have to stay alike.
void PassRewardItem::ShowDivider() {
    const int freeSkips = Own().freeSkips;
    dividerGo->SetActive(true);
    freeSkipsGo->SetActive(freeSkips >= 1);
    freeSkipsLabel->SetText(Localization::Get("x_skips_available", freeSkips));
    skipButtonLabel->SetText(
        freeSkips >= 1 ? "<sprite name=\"epic_supporter\"> " + Localization::Get("skip")
                       : GetPriceText(Constants::SKIP_PASS_STEP_COST, VirtualCurrency::DIAMONDS));
}

// --- Claiming

void PassRewardItem::OnClickClaim(bool paid) {
    // A player at step 4 who clicks step 5 is told to collect more tokens; only for reached steps
    // does it matter whether the reward was claimed.
    if (Own().step < Data.index) return ShowToast("more_tokens_required");
    if (IsClaimed(paid)) return ShowToast("reward_already_claimed");
    const ClaimableReward& reward = paid ? Data.step.paidReward : Data.step.freeReward;
    // Only a choosable material needs a choice first. Other rewards are claimed at once, with an
    // empty material id.
    if (reward.type != CHOOSABLE_MATERIAL) return Claim(paid, "");
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        reward.amount, [=, this](const std::string& materialId) { Claim(paid, materialId); });
}

// The chosen material travels along as a parameter, so that trying again sends the same choice
// without asking the player once more.
void PassRewardItem::Claim(bool paid, const std::string& chosenMaterialId) {
    const int season = Data.season, index = Data.index;
    InventoryService::ClaimPassReward(
        season, index, paid, chosenMaterialId,
        WhenAnswered(
            [=, this] { Claim(paid, chosenMaterialId); },
            [=, key = RefillKey()](std::shared_ptr<Reward> reward) {
                UserPass& own = Session().UserInventory->GetUserPass(season);
                (paid ? own.paidStepsClaimed : own.freeStepsClaimed).push_back(index);
                // The refill time starts with the first claim of a free reward. When a refilled
                // one is claimed, its index is already in freeStepsRefilled and no new time is
                // set, which would otherwise offer it endlessly.
                if (!paid && !Contains(own.freeStepsRefilled, index)) {
                    LocalData::Instance().passRefillEndDates.Set(
                        key, ServerTime::Now() +
                                 TimeSpan::FromSeconds(Constants::PASS_REWARD_REFILL_DURATION_SECONDS));
                    LocalData::Save();
                }
                // The lists and the end date are changed before this, since Refresh reads them to
                // decide between tick, claim and refill button.
                RevealReward(reward);
                Refresh(false);
                Analytics::LogEvent(
                    Analytics::EVENT_CLAIM_PASS_REWARD, {{"season", season},
                                                         {"step", index},
                                                         {"paid", paid},
                                                         {"days", own.GetDays(ServerTime::Now())}});
            }));
}

// --- Once more

std::string PassRewardItem::RefillKey() const {
    // Season 12 and step 7 give "12_7", so equal steps of two seasons have separate end dates.
    return std::to_string(Data.season) + "_" + std::to_string(Data.index);
}

// A refill needs all of this: a box or a small enough amount of choosable material, a claimed free
// reward that was not refilled before, and an end date still ahead. No stored date means no
// refill, and the null test has to come before the date is read.
bool PassRewardItem::CanRefill() const {
    const ClaimableReward& reward = Data.step.freeReward;
    const bool isSmall =
        reward.type == BOX || (reward.type == CHOOSABLE_MATERIAL &&
                               reward.amount <= Constants::PASS_REWARD_REFILL_MAX_CHOOSABLE_MATERIALS);
    const DateTime* end = LocalData::Instance().passRefillEndDates.Find(RefillKey());
    return isSmall && IsClaimed(false) && !Contains(Own().freeStepsRefilled, Data.index) && end &&
           *end > ServerTime::Now();
}

Routine PassRewardItem::CountDown() {
    while (CanRefill()) {
        // CanRefill has just found an entry under this key, so the lookup has a date to return.
        // The condition is tested anew each second, which also ends the loop once the reward is
        // refilled.
        const TimeSpan left = LocalData::Instance().passRefillEndDates[RefillKey()] - ServerTime::Now();
        freeRewardRefillButtonTimeLabel->SetText(StringUtils::GetTimerString(
            left.ticks / TimeSpan::TICKS_PER_MILLISECOND, TimerFormat::ALWAYS_SHOW_MINUTES, false, false));
        co_await RealSeconds(1);
    }
    // With the time over, the row goes back to the plain claimed look that Initialize gives when
    // no refill is open.
    freeRewardRefillButton->SetActive(false);
    freeRewardItem->Initialize(Data.step.freeReward, false, false, true);
}

void PassRewardItem::OnClickRefill() {
    // The row may be set to another step while the ad runs, so the values are copied now instead
    // of read from Data later.
    AdController::Instance().WatchFor(
        RewardedAdContext::REFILL_PASS_REWARD,
        [season = Data.season, index = Data.index, key = RefillKey()] { Refill(season, index, key); });
}

// --- Skipping

void PassRewardItem::OnClickSkip() {
    // Free skips are used up first and cost an ad; diamonds are asked for only when none is left.
    if (Own().freeSkips >= 1) {
        return AdController::Instance().WatchFor(
            RewardedAdContext::SKIP_PASS_STEP_FREE, [this] { Skip(true); });
    }
    const int price = Constants::SKIP_PASS_STEP_COST;
    // The balance is checked before the question, so that nobody confirms a price they can't pay.
    if (Session().UserInventory->diamonds < price) return ShowToast("not_enough_diamonds");
    Ask("skip_pass_with_diamonds_confirm", [this] { Skip(false); }, price);
}

void PassRewardItem::Skip(bool isFree) {
    const int season = Data.season;
    const auto answered = WhenAnswered(
        [=, this] { Skip(isFree); },
        [=] {
            UserPass& own = Session().UserInventory->GetUserPass(season);
            // The step before the skip is kept for the log: from step 7 the player moves to 8, and
            // 7 is logged.
            const int step = own.step++;  // tokens stay, and count for the next one
            if (isFree) {
                --own.freeSkips;
                AdController::Instance().ConfirmAdReward(RewardedAdContext::SKIP_PASS_STEP_FREE);
            } else {
                Spend(Constants::SKIP_PASS_STEP_COST, VirtualCurrency::DIAMONDS);
            }
            // The last reached row is now another one, so the list also scrolls there; a claim
            // leaves the scroll position alone.
            Refresh(true);
            RefreshMenu();
            Analytics::LogEvent(
                isFree ? Analytics::EVENT_SKIP_PASS_STEP_FREE : Analytics::EVENT_SKIP_PASS_STEP,
                {{"season", season}, {"step", step}, {"days", own.GetDays(ServerTime::Now())}});
        });
    isFree ? InventoryService::SkipPassStepFree(season, answered)
           : InventoryService::SkipPassStep(season, answered);
}

}
