// News for all players: a picture, a text, perhaps a link, perhaps a reward.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/images/RemoteImageLoader.h"
#include "src/shared/records/economy/Offer.h"

namespace Brastel {

enum class InventoryServiceResult : int32_t;

class GlobalNotificationUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/global_notification";

    void Open(const GlobalNotification& notification);
    void Back() override {}

    void OnClickDismiss();
    void OnClickLink();
    void Dismiss(const std::string& chosenMaterialId);  // empty: none

private:
    DESCRIBED_PRIVATELY(GlobalNotificationUI)
    void ShowPicture();
    void ShowReward();
    void End(InventoryServiceResult result, std::shared_ptr<Reward> reward,
             const std::string& chosenMaterialId);
    Routine Reveal(Reward reward);

    Ref<Object> headerGo;
    Ref<RemoteImageLoader> remoteImageLoader;
    Ref<Image> localImage;
    Ref<Label> textLabel;
    Ref<Object> linkGo;
    Ref<Label> linkLabel;
    Ref<Image> linkIcon;
    Ref<Object> rewardContainerGo;
    Ref<ClaimableRewardItem> claimableRewardItem;
    Ref<Label> dismissButtonLabel;

    GlobalNotification globalNotification;
};
DESCRIBE_DERIVED(GlobalNotificationUI, BaseUI, headerGo, remoteImageLoader, localImage, textLabel, linkGo,
                 linkLabel, linkIcon, rewardContainerGo, claimableRewardItem, dismissButtonLabel,
                 OnClickDismiss, OnClickLink)

}
