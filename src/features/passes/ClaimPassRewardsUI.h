// What a player has left unclaimed in an old season, before that pass is gone for good.
#pragma once

#include <optional>
#include <set>

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/economy/Pass.h"

namespace Brastel {

enum class InventoryServiceResult : int32_t;

class ClaimPassRewardItem final : public Component, public IPoolItem<ClaimablePassReward> {
public:
    void Initialize(const ClaimablePassReward& data) override;
    void OnClickClaim();

private:
    DESCRIBED_PRIVATELY(ClaimPassRewardItem)
    void Claim(const std::string& chosenMaterialId);
    void End(
        InventoryServiceResult result, std::shared_ptr<Reward> reward, const std::string& chosenMaterialId);
    void TakeOver(std::shared_ptr<Reward> reward);

    Ref<ClaimableRewardItem> rewardItem;
    ClaimablePassReward claimable;
    bool isClaimed = false;
};
DESCRIBE(ClaimPassRewardItem, rewardItem, OnClickClaim)

class ClaimPassRewardsUI final : public ClaimPassRewardsUIBase {
public:
    bool ShouldShow() override;
    void Open() override;  // for the first pass that has something left
    void Back() override;  // not before all is claimed

    // Lets the player go, also when something can't be claimed now: that pass comes again at the next start.
    void ShowCloseButton(bool isDone);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ClaimPassRewardsUI)
    std::optional<UserPass> FindPass() const;

    Ref<Label> titleLabel;
    Ref<Object> closeButton, rewardContainer;

    std::optional<ItemPool<ClaimPassRewardItem, ClaimablePassReward>> rewardPool;
    int season = 0;
    std::set<std::pair<int, int>> postponed;  // seasons, each with the session in which it was
};
DESCRIBE_DERIVED(ClaimPassRewardsUI, BaseUI, titleLabel, closeButton, rewardContainer)

}
