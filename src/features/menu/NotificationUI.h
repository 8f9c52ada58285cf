// A message to this player alone.
#pragma once

#include "src/features/menu/MessageUI.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

// Supplies MessageUI with the text, the reward and the two ways to settle one notification.
class NotificationUI final : public MessageUI {
public:
    static constexpr std::string_view VIEW = "views/notification";

    using MessageUI::Open;
    void Open(const UserNotification& newNotification);

private:
    void TellServers(const std::string& chosenMaterialId, Answer answer) override;
    void RememberAsSeen() override;

    // A copy, so its id outlives the entry that RememberAsSeen erases from the inventory.
    UserNotification notification;
};
DESCRIBE_DERIVED(NotificationUI, MessageUI)

}
