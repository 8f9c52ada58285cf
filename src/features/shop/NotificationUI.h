// A message to this player alone, perhaps with a reward.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

class NotificationUI final : public NotificationUIBase {
public:
    using BaseUI::Open;
    void Open(const UserNotification& newNotification) override;
    void Back() override {}
    void OnClickDismiss();

private:
    DESCRIBED_PRIVATELY(NotificationUI)
    void Dismiss(const std::string& chosenMaterialId);
    void Forget();  // here; the servers bring it again unless they know
    Routine CloseWhenSeen();

    Ref<Label> textLabel, dismissButtonLabel;
    Ref<Object> rewardContainerGo;
    Ref<ClaimableRewardItem> claimableRewardItem;

    UserNotification notification;
};
DESCRIBE_DERIVED(NotificationUI, BaseUI, textLabel, dismissButtonLabel, rewardContainerGo,
                 claimableRewardItem, OnClickDismiss)

}
