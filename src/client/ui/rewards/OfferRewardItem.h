// One of several things that are bought together: its picture, and below it what and how many it is.
#pragma once

#include <string>

#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/RewardPicture.h"

namespace Brastel {

// What its tile says with a picture, in words.
std::string GetRewardTitle(const ClaimableReward& reward);
bool IsCounted(ClaimableRewardType type);

class OfferRewardItem final : public Component, public IPoolItem<ClaimableReward> {
public:
    void Initialize(const ClaimableReward& reward) override;
    void ShowPlus(bool value) { plusGo->SetActive(value); }  // between it and the one before

private:
    DESCRIBED_PRIVATELY(OfferRewardItem)

    Ref<Object> plusGo;
    Ref<RewardPicture> picture;
    Ref<Label> nameLabel;
};
DESCRIBE(OfferRewardItem, plusGo, picture, nameLabel)

}
