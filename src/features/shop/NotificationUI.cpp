/*
 * Shows one message and, on the button, tells the servers that it is dealt with and hands over its
 * reward, if it has one. OnClickDismiss asks for a material first when the reward leaves that
 * choice to the player, then Dismiss makes the call. Forget ends it by dropping the message from
 * the local inventory and closing the dialog; after a reward, CloseWhenSeen holds that back until
 * the reward dialog is gone.
 */
#include "src/features/shop/NotificationUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(NotificationUI)

void NotificationUI::Open(const UserNotification& newNotification) {
    BaseUI::Open();
    // A copy, since Forget erases the inventory's entry by this id while the dialog still needs
    // it.
    notification = newNotification;
    textLabel->SetText(Localization::Get(notification.texts));
    const std::optional<ClaimableReward>& reward = notification.reward;
    rewardContainerGo->SetActive(reward.has_value());
    dismissButtonLabel->SetText(Localization::Get(reward ? "claim" : "dismiss"));
    if (reward) claimableRewardItem->Initialize(*reward, false, false, false);
}

void NotificationUI::OnClickDismiss() {
    const std::optional<ClaimableReward>& reward = notification.reward;
    // The empty id stands for no choice, as there was none to make.
    if (!reward || reward->type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Dismiss("");
    if (GetKnownMaterials().empty()) {
        ShowToast("no_materials");
        return Forget();
    }
    Dialogs::Get<ChooseMaterialUIBase>().Open(reward->amount,
                                              [this](const std::string& materialId) { Dismiss(materialId); });
}

void NotificationUI::Dismiss(const std::string& chosenMaterialId) {
    InventoryService::DismissNotification(
        notification.id, chosenMaterialId,
        WhileCovered([=, this](InventoryServiceResult result, std::shared_ptr<Reward> reward) {
            // Retry repeats the call with the same material, so the player need not choose again;
            // Cancel forgets the message here alone.
            if (result != InventoryServiceResult::SUCCESS) {
                return AlertController::Instance().Open(
                    GetText(result), {AlertButton::Retry([=, this] { Dismiss(chosenMaterialId); }),
                                      AlertButton::Cancel([this] { Forget(); })});
            }
            if (!reward) return Forget();
            RevealReward(*reward);
            Run(CloseWhenSeen());
        }));
}

void NotificationUI::Forget() {
    std::erase_if(DataController::Instance().UserInventory->notifications,
                  [this](const UserNotification& each) { return each.id == notification.id; });
    Close();
}

Routine NotificationUI::CloseWhenSeen() {
    Until seen([] { return !Dialogs::FindOpen<RewardUIBase>(); });
    co_await std::move(seen);
    Forget();
}

}
