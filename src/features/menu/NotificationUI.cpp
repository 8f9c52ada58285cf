/*
 * Fills the message from one notification and settles it by its id, both with the servers and in
 * the session's inventory.
 */
#include "src/features/menu/NotificationUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/DataController.h"

namespace Brastel {

REGISTER_COMPONENT(NotificationUI)

void NotificationUI::Open(const UserNotification& newNotification) {
    BaseUI::Open();
    // Has to be stored before the button is used: TellServers and RememberAsSeen take the id from
    // it.
    notification = newNotification;
    Show(notification.texts, notification.reward);
}

void NotificationUI::TellServers(const std::string& chosenMaterialId, Answer answer) {
    InventoryService::DismissNotification(notification.id, chosenMaterialId, std::move(answer));
}

void NotificationUI::RememberAsSeen() {
    std::erase_if(Session().UserInventory->notifications, [this](const UserNotification& each) {
        return each.id == notification.id;
    });
}

}
