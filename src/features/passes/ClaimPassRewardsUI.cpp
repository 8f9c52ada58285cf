/*
 * Makes the player claim what is left of a pass before going on. Open takes the first pass that
 * needs it and isn't postponed, and shows a row for each unclaimed reward. A click on a row sends
 * the claim; TakeOver then books the result in the session's inventory, marks the row and reveals
 * the reward. The close button stays hidden until everything is claimed or a claim can't go
 * through, and in the latter case the pass is postponed for this session.
 */
#include "src/features/passes/ClaimPassRewardsUI.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ClaimPassRewardItem)
REGISTER_COMPONENT(ClaimPassRewardsUI)

namespace {

ClaimPassRewardsUI& Dialog() { return Dialogs::Get<ClaimPassRewardsUI>(); }

}

// --- A reward

void ClaimPassRewardItem::Initialize(const ClaimablePassReward& data) {
    claimable = data;
    // Has to be reset, or a row that is used again would refuse to claim its new reward.
    isClaimed = false;
    rewardItem->Initialize(claimable.reward, true, false, false);
}

void ClaimPassRewardItem::OnClickClaim() {
    if (isClaimed) return ShowToast("reward_already_claimed");
    // Only a choosable material needs a choice first; everything else is claimed at once with an
    // empty id.
    if (claimable.reward.type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Claim("");
    if (GetKnownMaterials().empty()) {
        // With no material to choose from, the claim can't go on. The dialog must then be
        // closable, or the player would be stuck in it.
        Dialog().ShowCloseButton(false);
        return ShowToast("no_materials");
    }
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        claimable.reward.amount, [this](const std::string& materialId) { Claim(materialId); });
}

void ClaimPassRewardItem::Claim(const std::string& chosenMaterialId) {
    const auto answered =
        WhileCovered([=, this](InventoryServiceResult result, std::shared_ptr<Reward> reward) {
            End(result, std::move(reward), chosenMaterialId);
        });
    // The end reward has a call of its own that needs just the season, as it has no step, paid
    // side or chosen material.
    if (claimable.type == ClaimablePassRewardType::END)
        return InventoryService::ClaimPassEndReward(claimable.season, answered);
    InventoryService::ClaimPassReward(
        claimable.season, claimable.index, claimable.type == ClaimablePassRewardType::PAID, chosenMaterialId,
        answered);
}

void ClaimPassRewardItem::End(
    InventoryServiceResult result, std::shared_ptr<Reward> reward, const std::string& chosenMaterialId) {
    // An earlier claim had come through without its answer: the reward waits among those to be shown.
    const bool isDone =
        result == InventoryServiceResult::SUCCESS || result == InventoryServiceResult::REWARD_ALREADY_CLAIMED;
    if (isDone) return TakeOver(std::move(reward));
    // Shown before the problem, so the player can leave instead of trying again. The retry keeps
    // the material that was already chosen.
    Dialog().ShowCloseButton(false);
    ShowProblem(result, [=, this] { Claim(chosenMaterialId); });
}

void ClaimPassRewardItem::TakeOver(std::shared_ptr<Reward> reward) {
    // Bound by position, so these names depend on the order of the struct's fields.
    const auto& [season, type, index, tile] = claimable;
    // A reference into the session's inventory: the lines below repeat there what the server has
    // booked, so that the pass is right without fetching it again.
    UserPass& own = Session().UserInventory->GetUserPass(season);
    if (type == ClaimablePassRewardType::END) {
        own.tokens -= Constants::PASS_END_REWARD_TOKENS;
    } else {
        (type == ClaimablePassRewardType::PAID ? own.paidStepsClaimed : own.freeStepsClaimed)
            .push_back(index);
    }
    isClaimed = true;
    rewardItem->Initialize(tile, false, false, true);
    // Must follow the booking above, which it reads. Once nothing is left to claim, the player may
    // close the dialog.
    if (!own.HasUnclaimedRewards(*GetCatalogues().passes.Find(season))) Dialog().ShowCloseButton(true);
    // The claim counts, but the answer brought no reward to reveal or log.
    if (!reward) return ShowToast("reward_already_claimed");
    RevealReward(*reward);
    if (type == ClaimablePassRewardType::END) {
        return Analytics::LogEvent(
            Analytics::EVENT_CLAIM_PASS_END_REWARD,
            {{"season", season}, {"days", own.GetDays(ServerTime::Now())}});
    }
    Analytics::LogEvent(
        Analytics::EVENT_CLAIM_PASS_REWARD, {{"season", season},
                                             {"step", index},
                                             {"paid", type == ClaimablePassRewardType::PAID},
                                             {"days", own.GetDays(ServerTime::Now())}});
}

// --- All of them

void ClaimPassRewardsUI::OnCreate() { rewardPool.emplace(*rewardContainer); }

std::optional<UserPass> ClaimPassRewardsUI::FindPass() const {
    const DataController& data = Session();
    for (const UserPass& pass : data.UserInventory->GetPassesThatNeedToBeClaimed(data.SeasonNumber())) {
        // Keyed by session and season, so a postponed pass is offered again in a new session, and
        // other seasons aren't held back by it.
        if (!postponed.contains({data.SessionId(), pass.season})) return pass;
    }
    return std::nullopt;
}

bool ClaimPassRewardsUI::ShouldShow() { return FindPass().has_value(); }

void ClaimPassRewardsUI::Open() {
    const std::optional<UserPass> pass = FindPass();
    // With nothing to claim the dialog stays closed.
    if (!pass) return;
    BaseUI::Open();
    season = pass->season;
    titleLabel->SetText(Localization::Get("season_x_pass", season));
    // Back looks at this button too, so hiding it blocks both ways out.
    closeButton->SetActive(false);
    rewardPool->Set(pass->GetUnclaimedRewards(*GetCatalogues().passes.Find(season), pass->step));
}

void ClaimPassRewardsUI::ShowCloseButton(bool isDone) {
    closeButton->SetActive(true);
    const std::pair pass(Session().SessionId(), season);
    if (isDone) {
        // A failed claim may have postponed the pass before a retry succeeded; with everything
        // claimed that entry is no longer needed.
        postponed.erase(pass);
    } else {
        postponed.insert(pass);
    }
}

void ClaimPassRewardsUI::Back() {
    // Does the same as the close button, and nothing while that is hidden.
    if (closeButton->IsActive()) Close();
}

}
