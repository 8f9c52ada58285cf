/*
 * Decides when to ask for notifications and switches them on if the player agrees. Opening the
 * dialog stores that it was shown, which makes CanShow false from then on, whatever the player
 * answers. After a yes comes the system's permission, then the account setting, which is taken
 * back if the backend refuses.
 */
#include "src/features/menu/EnableNotificationsUI.h"

#include <algorithm>

#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/NotificationController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(EnableNotificationsUI)

void EnableNotificationsUI::Open() {
    EnableNotificationsUIBase::Open();
    LocalData::Instance().enableNotificationsShown = true;
    LocalData::Save();
}

// There is nothing to ask when permission and setting are both on; if either is missing, the
// question still makes sense.
bool EnableNotificationsUI::CanShow() const {
    const NotificationController& notifications = NotificationController::Instance();
    const bool isOn = Session().User->notificationSettings.enabled;
    return !LocalData::Instance().enableNotificationsShown && !(notifications.HasPermission() && isOn) &&
           notifications.CanAskForPermission();
}

bool EnableNotificationsUI::ShouldShow() {
    const DataController& data = Session();
    const bool hasEvents = std::ranges::find(data.UserInventory->features, Feature::EVENTS) !=
                           data.UserInventory->features.end();
    return CanShow() && (hasEvents || data.User->notificationSettings.enabled);
}

bool EnableNotificationsUI::ShouldShowAfterClaimDailyOffer() {
    // An empty list of offers also counts as all claimed.
    return CanShow() && std::ranges::all_of(Session().UserInventory->dailyOffers, &ShopDailyOffer::claimed);
}

void EnableNotificationsUI::OnClickNext() {
    NotificationController::Instance().RequestPermission([](bool allowed) {
        if (!allowed) {
            return ShowToast("notification_permission_denied");
        }
        const std::shared_ptr<User> user = Session().User;
        // Set before sending, because the call takes the settings from this record.
        user->notificationSettings.enabled = true;
        UserService::UpdateNotificationSettings(user->notificationSettings, [user](UserServiceResult result) {
            if (result == UserServiceResult::SUCCESS) {
                return ShowToast("notifications_enabled");
            }
            user->notificationSettings.enabled = false;
            ToastController::Instance().Show(GetText(result));
        });
    });
    // Closes without waiting for the answers, which is why the callbacks above don't use the
    // dialog.
    Close();
}

}
