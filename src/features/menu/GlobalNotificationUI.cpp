/*
 * Shows a notification with its texts, reward, picture and link, hiding the link button and icon
 * when they are not set. The notification is kept as a copy, from which the later steps take the
 * picture and the id. So Open has to come before TellServers and RememberAsSeen.
 */
#include "src/features/menu/GlobalNotificationUI.h"

#include "engine/content/Content.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/DataController.h"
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
    Show(notification.texts, notification.reward);
    ShowPicture();
    linkButton->object->SetActive(!notification.linkUrl.empty());
    linkButton->url = notification.linkUrl;
    linkLabel->SetText(Localization::Get(notification.linkTexts));
    linkIcon->object->SetActive(!notification.linkIcon.empty());
    if (!notification.linkIcon.empty())
        linkIcon->SetSprite(GetSprite(UiSprite("main", notification.linkIcon)));
}

void GlobalNotificationUI::ShowPicture() {
    const std::string& image = globalNotification.imageUrl;
    // A web address is loaded from the net; another name is looked up among the game's own
    // sprites. An empty name does neither and hides the header.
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

// Reports the dismissal to the backend and passes the answer on; the local record is left to
// RememberAsSeen.
void GlobalNotificationUI::TellServers(const std::string& chosenMaterialId, Answer answer) {
    InventoryService::DismissGlobalNotification(globalNotification.id, chosenMaterialId, std::move(answer));
}

// Changes only the inventory held in the session and sends nothing.
void GlobalNotificationUI::RememberAsSeen() {
    Session().UserInventory->seenGlobalNotifications.push_back(globalNotification.id);
}

}
