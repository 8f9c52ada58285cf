/*
 * Fills the switches of the settings dialog and reacts when they are changed. Account settings are
 * written to the session's user first and then sent; if the backend refuses, the old value is put
 * back and a toast tells why. Notification switches and privacy switches take separate paths, as
 * they go to different calls. Changes that concern the device update the dialog, the painter or
 * the open menu directly.
 */
#include "src/features/menu/AdvancedSettingsUI.h"

#include "engine/opengl/Painter.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/NotificationController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/menu/MenuUI.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(AdvancedSettingsUI)

namespace {

User& CurrentUser() { return *Session().User; }

// A row that depends on another one.
void SetAvailable(FadeGroup& row, bool isAvailable) {
    row.SetInteractable(isAvailable);
    // Half transparent while it can't be used.
    row.alpha = isAvailable ? 1 : 0.5f;
}

// Sends the switches for notifications. A refusal puts back what was there before.
void SendNotificationSettings(bool UserNotificationSettings::* setting, bool before) {
    // Holding the user keeps the record alive until the answer comes, and a refusal reaches that
    // record even if the session has another by then. Just the one setting is restored, so changes
    // to others in the meantime survive.
    UserService::UpdateNotificationSettings(
        CurrentUser().notificationSettings, [=, user = Session().User](UserServiceResult result) {
            if (result == UserServiceResult::SUCCESS) return;
            user->notificationSettings.*setting = before;
            ToastController::Instance().Show(GetText(result));
        });
}

}

void AdvancedSettingsUI::Open() {
    BaseUI::Open();
    const LocalSettings& local = LocalData::Instance().settings;
    const UserNotificationSettings& notifications = CurrentUser().notificationSettings;
    const std::pair<Ref<Toggle>, bool> switches[] = {
        {notificationToggle, notifications.enabled},
        {notificationDailyOffersToggle, notifications.dailyOffers},
        {notificationEventsToggle, notifications.events},
        {notificationGroupInvitationsToggle, notifications.groupInvitations},
        {hidePresenceToggle, CurrentUser().hidePresence},
        {blockGroupInvitationsToggle, CurrentUser().blockGroupInvitations},
        {blockGroupInvitationsInDravcupToggle, CurrentUser().blockGroupInvitationsInDravcup},
    };
    // Without notification, as opening the dialog would otherwise run the change handlers and send
    // requests.
    for (const auto& [toggle, isOn] : switches) toggle->SetOnWithoutNotify(isOn);
    performanceLabel->SetActive(local.general.showPerformanceStats);
    // Called by hand to bring the dependent row in line, since no handler runs while the dialog
    // fills itself.
    OnChangeDisableGhosts(local.game.disableGhostsInProximity);
    notificationRows->SetActive(NotificationController::Instance().IsAvailable());
    UpdateNotificationSubSettings();
}

// The rows for single kinds of notifications can be used only while the main switch is on. Reads
// the user's record, so it has to be called after that has changed.
void AdvancedSettingsUI::UpdateNotificationSubSettings() {
    const bool isOn = CurrentUser().notificationSettings.enabled;
    for (const auto& row :
         {notificationDailyOffersCanvasGroup, notificationEventsCanvasGroup,
          notificationGroupInvitationsCanvasGroup}) {
        SetAvailable(*row, isOn);
    }
}

void AdvancedSettingsUI::OnChangeBlur(bool isOn) { Runtime::Current().Service<Painter>().SetBlur(isOn); }

// The row for ghost names becomes available when this switch is on.
void AdvancedSettingsUI::OnChangeDisableGhosts(bool isOn) {
    SetAvailable(*disableGhostNamesCanvasGroup, isOn);
}

void AdvancedSettingsUI::OnChangeShowPerformanceStats(bool isOn) {
    performanceLabel->SetActive(isOn);
    // The menu may not be open, and then there is nothing to update.
    if (auto* menu = Dialogs::FindOpen<MenuUI>()) menu->ShowPerformance(isOn);
}

// Switching off takes effect at once. Switching on waits for the permission of the system, and the
// record is changed only when that is granted.
void AdvancedSettingsUI::OnChangeNotification(bool isOn) {
    const auto change = [this](bool value) {
        CurrentUser().notificationSettings.enabled = value;
        // The earlier value is the opposite of the new one: change(true) passes false, which is
        // what a refusal restores.
        SendNotificationSettings(&UserNotificationSettings::enabled, !value);
        UpdateNotificationSubSettings();
    };
    if (!isOn) {
        change(false);
        return NotificationController::Instance().SetupLocalNotifications();
    }
    NotificationController::Instance().RequestPermission([=, this, self = Ref(this)](bool isGranted) {
        // The answer to the permission request may arrive after the dialog has gone.
        if (!self) return;
        ShowToast(isGranted ? "notifications_enabled" : "notification_permission_denied");
        // Moves the switch back silently. The record was never changed, so there is nothing to
        // send.
        isGranted ? change(true) : notificationToggle->SetOnWithoutNotify(false);
    });
}

void AdvancedSettingsUI::ChangeNotificationSetting(bool UserNotificationSettings::* setting, bool isOn) {
    // Stores the new value and yields the old one in one step; the request below reads the record,
    // so it must already hold the new value.
    const bool before = std::exchange(CurrentUser().notificationSettings.*setting, isOn);
    SendNotificationSettings(setting, before);
    NotificationController::Instance().SetupLocalNotifications();
}

void AdvancedSettingsUI::OnChangeNotificationDailyOffers(bool isOn) {
    ChangeNotificationSetting(&UserNotificationSettings::dailyOffers, isOn);
}
void AdvancedSettingsUI::OnChangeNotificationEvents(bool isOn) {
    ChangeNotificationSetting(&UserNotificationSettings::events, isOn);
}
void AdvancedSettingsUI::OnChangeNotificationGroupInvitations(bool isOn) {
    ChangeNotificationSetting(&UserNotificationSettings::groupInvitations, isOn);
}

// Changes one of the three privacy flags, named by a pointer to the member, and restores it if the
// backend refuses.
void AdvancedSettingsUI::ChangePrivacySetting(bool User::* setting, bool isOn) {
    const std::shared_ptr<User> user = Session().User;
    const bool before = std::exchange((*user).*setting, isOn);
    // The call takes all three flags, so the two that did not change are sent with their current
    // values.
    UserService::UpdateSettings(
        user->hidePresence, user->blockGroupInvitations, user->blockGroupInvitationsInDravcup,
        [=](UserServiceResult result) {
            if (result != UserServiceResult::SUCCESS) {
                (*user).*setting = before;
                return ToastController::Instance().Show(GetText(result));
            }
            // Presence is told after the backend has agreed, and only if this user is still the
            // one of the session.
            if (setting == &User::hidePresence && user == Session().User) {
                PresenceManager::Instance().HidingChanged();
            }
        });
}

void AdvancedSettingsUI::OnChangeHidePresence(bool isOn) { ChangePrivacySetting(&User::hidePresence, isOn); }
void AdvancedSettingsUI::OnChangeBlockGroupInvitations(bool isOn) {
    ChangePrivacySetting(&User::blockGroupInvitations, isOn);
}
void AdvancedSettingsUI::OnChangeBlockGroupInvitationsInDravcup(bool isOn) {
    ChangePrivacySetting(&User::blockGroupInvitationsInDravcup, isOn);
}

}
