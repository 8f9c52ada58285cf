#include "src/features/menu/GlobalNotificationUI.h"

#include "engine/content/Content.h"
#include "engine/platform/Desktop.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(GlobalNotificationUI)

namespace {

bool IsWebAddress(std::string_view text) {
    return text.starts_with("https://") || text.starts_with("http://");
}

std::shared_ptr<const Sprite> GetSprite(const std::string& address) {
    return Content::Current().Get<Sprite>(address);
}

}

void GlobalNotificationUI::Open(const GlobalNotification& notification) {
    globalNotification = notification;
    BaseUI::Open();
    textLabel->SetText(Localization::Get(notification.texts));
    ShowPicture();
    linkGo->SetActive(!notification.linkUrl.empty());
    linkLabel->SetText(Localization::Get(notification.linkTexts));
    linkIcon->object->SetActive(!notification.linkIcon.empty());
    if (!notification.linkIcon.empty())
        linkIcon->SetSprite(GetSprite(UiSprite("main", notification.linkIcon)));
    ShowReward();
}

void GlobalNotificationUI::ShowPicture() {
    const std::string& image = globalNotification.imageUrl;
    const bool isRemote = IsWebAddress(image);
    headerGo->SetActive(!image.empty());
    remoteImageLoader->object->SetActive(isRemote);
    localImage->object->SetActive(!isRemote);
    if (isRemote) {
        remoteImageLoader->Initialize(image);
    } else if (!image.empty()) {
        localImage->SetSprite(GetSprite(UiSprite("other", image)));
    }
}

void GlobalNotificationUI::ShowReward() {
    const std::optional<ClaimableReward>& reward = globalNotification.reward;
    rewardContainerGo->SetActive(reward.has_value());
    dismissButtonLabel->SetText(Localization::Get(reward ? "claim" : "dismiss"));
    if (reward) claimableRewardItem->Initialize(*reward, false, false, false);
}

void GlobalNotificationUI::OnClickLink() { Desktop::OpenWebAddress(globalNotification.linkUrl); }

void GlobalNotificationUI::OnClickDismiss() {
    const std::optional<ClaimableReward>& reward = globalNotification.reward;
    if (!reward || reward->type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Dismiss("");
    Dialogs::Get<ChooseMaterialUIBase>().Open(reward->amount,
                                              [self = Ref(this)](const std::string& materialId) {
                                                  if (self) self->Dismiss(materialId);
                                              });
}

void GlobalNotificationUI::Dismiss(const std::string& chosenMaterialId) {
    SpinnerController::Instance().Open();
    InventoryService::DismissGlobalNotification(
        globalNotification.id, chosenMaterialId,
        [=, self = Ref(this)](InventoryServiceResult result, std::shared_ptr<Reward> reward) {
            SpinnerController::Instance().Close();
            if (self && self->IsOpen()) self->End(result, reward, chosenMaterialId);
        });
}

void GlobalNotificationUI::End(InventoryServiceResult result, std::shared_ptr<Reward> reward,
                               const std::string& chosenMaterialId) {
    const auto remember = [this] {
        DataController::Instance().UserInventory->seenGlobalNotifications.push_back(globalNotification.id);
    };
    if (result != InventoryServiceResult::SUCCESS) {
        const auto retry = [=, this] { Dismiss(chosenMaterialId); };
        const auto cancel = [=, this] {
            remember();
            Close();
        };
        return AlertController::Instance().Open(GetText(result),
                                                {AlertButton::Retry(retry), AlertButton::Cancel(cancel)});
    }
    remember();
    reward ? void(Run(Reveal(*reward))) : Close();
}

Routine GlobalNotificationUI::Reveal(Reward reward) {
    DataController& data = DataController::Instance();
    data.UserInventory->AddReward(reward, data);
    auto& reveal = Dialogs::Get<RewardUIBase>();
    reveal.Open(reward);
    if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
    Until closed([&] { return !reveal.IsOpen(); });
    co_await std::move(closed);
    Close();
}

}
