/*
 * Fills a tile from a reward and three flags, and keeps the reward for a later click on the info
 * button. That button shows only where HasRewardInfo finds something to open.
 */
#include "src/client/session/economy/ClaimableRewardItem.h"

#include "src/client/session/economy/RewardInfo.h"

namespace Brastel {

REGISTER_COMPONENT(ClaimableRewardItem)

void ClaimableRewardItem::Initialize(const ClaimableReward& data, bool ready, bool locked, bool claimed) {
    reward = data;
    rarityFrame->Show(reward.GetRarity());
    rarityFrame->SetFlat(claimed);
    picture->Show(reward);
    if (claimed) picture->Fade();
    nameLabel->SetText(reward.GetText());
    for (const Ref<Object>& part : readyObjects) part->SetActive(ready);
    // Claimed wins over locked: with both set, only the claimed mark is seen.
    lockedGo->SetActive(locked && !claimed);
    claimedGo->SetActive(claimed);
    infoButton->SetActive(HasRewardInfo(reward));
}

void ClaimableRewardItem::OnClickInfo() { OpenRewardInfo(reward); }

}
