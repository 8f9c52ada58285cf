/*
 * Lists the trophy road with its highest reward on top and lets the player claim what is unlocked.
 * The states come from the trophyRoad map in the inventory, which a successful claim changes
 * before the road is drawn again. UpdateUI builds the rows, marks the highest one reached and
 * records unlocked rewards as seen. Scrolling waits a frame, so Open starts it after UpdateUI.
 */
#include "src/features/passes/TrophyRoadUI.h"

#include <algorithm>

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(TrophyRoadRewardItem)
REGISTER_COMPONENT(TrophyRoadUI)

namespace {

using enum TrophyRoadRewardState;

// Stands apart from the row and copies the reward into its callbacks, because the row may be
// reused or the road closed before the answer comes.
void Claim(const TrophyRoadReward& reward, const std::string& chosenMaterialId) {
    InventoryService::ClaimTrophyRoadReward(
        reward.trophies, reward.version, chosenMaterialId,
        WhenAnswered(
            [=] { Claim(reward, chosenMaterialId); },
            [=](std::shared_ptr<Reward> granted) {
                // Has to come before UpdateUI, which reads the state again and would otherwise
                // still offer the reward.
                Session().UserInventory->trophyRoad.Set(reward.GetId(), std::string(EnumName(CLAIMED)));
                RevealReward(granted);
                if (auto* road = dynamic_cast<TrophyRoadUI*>(Dialogs::FindOpen<TrophyRoadUIBase>()))
                    road->UpdateUI();
                Analytics::LogEvent(
                    Analytics::EVENT_CLAIM_TROPHY_ROAD_REWARD, {{"trophies", reward.trophies}});
            }));
}

}

// --- A reward

TrophyRoadRewardState TrophyRoadRewardItem::State() const {
    return Session().UserInventory->GetTrophyRoadState(Data.reward.GetId());
}

void TrophyRoadRewardItem::Initialize(const TrophyRoadRewardItemData& data) {
    Data = data;
    trophyLabel->SetText(std::to_string(Data.reward.trophies));
    for (const Ref<Object>& part : fillObjects) part->SetActive(State() != LOCKED);
    // Only a reward at exactly the trophies of a league shows that league; for the others the
    // result is null and both icon and text are hidden.
    const League* league = FindBy(Constants::LEAGUES, &League::trophies, Data.reward.trophies);
    leagueIcon->object->SetActive(league);
    leagueDescriptionLabel->object->SetActive(league);
    if (league) {
        leagueIcon->InitializeLeague(league->id);
        leagueDescriptionLabel->SetText(Localization::Get("league") + "<br>" + league->GetName());
    }
    claimableRewardItem->Initialize(Data.reward.reward, State() == UNLOCKED, false, State() == CLAIMED);
    dividerGo->SetActive(false);
}

void TrophyRoadRewardItem::OnClickClaim() {
    const TrophyRoadReward& reward = Data.reward;
    // Only UNLOCKED gets past these two tests; each of the other states has its own message.
    if (State() == CLAIMED) return ShowToast("reward_already_claimed");
    if (State() == LOCKED) {
        return ShowToast("reach_x_trophies_for_reward", reward.trophies);
    }
    if (reward.reward.type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Claim(reward, "");
    // The reward is captured by value, since Data may be replaced while the player is choosing.
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        reward.reward.amount, [reward](const std::string& materialId) { Claim(reward, materialId); });
}

// --- The road

void TrophyRoadUI::OnCreate() { rewardPool.emplace(*rewardContainer); }

void TrophyRoadUI::Open() {
    BaseUI::Open();
    UpdateUI();
    Run(ScrollToLastUnlocked());
}

// The rows run from the end of the road to its start, so the first one that isn't locked is the
// furthest the player has come. Null means that none is reached yet.
TrophyRoadRewardItem* TrophyRoadUI::FindHighestReached() const {
    const auto& rows = rewardPool->GetActiveItems();
    const auto found = std::ranges::find_if(rows, [](const auto& row) { return row->State() != LOCKED; });
    return found == rows.end() ? nullptr : found->Get();
}

void TrophyRoadUI::UpdateUI() {
    trophyLabel->SetText(std::to_string(Session().User->trophies));
    const std::vector<TrophyRoadReward>& rewards = GetCatalogues().trophyRoad.rewards;
    std::vector<TrophyRoadRewardItemData> rows;
    // Three rewards give rows with index 2, 1 and 0. The test comes before the decrement takes
    // effect, so the unsigned counter ends the loop at 0 and an empty road gives no rows.
    for (size_t n = rewards.size(); n-- > 0;) rows.push_back({int(n), rewards[n]});
    rewardPool->Set(rows);
    // The start belongs at the bottom, so it is moved behind the rows after they are set.
    startGo->SetChildIndex(int(startGo->Parent()->Children().size()));
    TrophyRoadRewardItem* highest = FindHighestReached();
    startFillGo->SetActive(highest);
    // There is no divider above the last reward: of three, index 1 gives 2 < 3 and shows it, index
    // 2 gives 3 < 3 and doesn't.
    if (highest) highest->ShowDivider(highest->Data.index + 1 < int(rewards.size()));
    MarkAsSeen();
}

// Only unlocked rewards are added, each id once. The list just grows, so comparing its size is
// enough to know whether LocalData has to be saved.
void TrophyRoadUI::MarkAsSeen() {
    BadgeController::Instance().ClearAlerts("trophyRoadRewards_");
    std::vector<std::string>& seen = LocalData::Instance().seenTrophyRoadRewards;
    const size_t count = seen.size();
    for (const auto& [id, state] : Session().UserInventory->trophyRoad) {
        if (state == EnumName(UNLOCKED) && !Contains(seen, id)) seen.push_back(id);
    }
    if (seen.size() > count) LocalData::Save();
}

// Once the new rows are laid out.
Routine TrophyRoadUI::ScrollToLastUnlocked() {
    co_await NextFrame();
    if (TrophyRoadRewardItem* highest = FindHighestReached()) {
        ScrollViewExtensions::ScrollToTransform(*scrollRect, *highest->object, true);
    } else {
        // With nothing reached the player stands at the start, which is the lowest entry.
        ScrollViewExtensions::ScrollToBottom(*scrollRect);
    }
}

}
