// The tile of something that can be claimed: its picture and name, and whether it is ready, locked or taken.
//
//     <Object id="freeRewardItem" template="rows/claimable_reward"
//             claimButton.onClick="OnClickClaim(false)"/>
//     freeRewardItem->Initialize(step.freeReward, isReached, false, isClaimed);
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"

namespace Brastel {

class ClaimableRewardItem final : public Component {
public:
    void Initialize(const ClaimableReward& reward, bool ready, bool locked, bool claimed);
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(ClaimableRewardItem)

    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> picture;
    Ref<Label> nameLabel;
    std::vector<Ref<Object>> readyObjects;
    Ref<Object> lockedGo, claimedGo, infoButton;

    ClaimableReward reward;
};
DESCRIBE(
    ClaimableRewardItem, rarityFrame, picture, nameLabel, readyObjects, lockedGo, claimedGo, infoButton,
    OnClickInfo)

}
