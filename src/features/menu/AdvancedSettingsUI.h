// Switches for how the game looks and plays on this device, for notifications, and for who sees the player.
// Those of the device store themselves (SettingSwitch.h); what stands here follows a change at once.
#pragma once

#include "engine/controls/Toggle.h"
#include "engine/widgets/FadeGroup.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

struct User;
struct UserNotificationSettings;

class AdvancedSettingsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/advanced_settings";

    void Open() override;

    void OnChangeBlur(bool isOn);
    void OnChangeDisableGhosts(bool isOn);
    void OnChangeShowPerformanceStats(bool isOn);
    // Of the account. What the backend refuses is taken back.
    void OnChangeNotification(bool isOn);
    void OnChangeNotificationDailyOffers(bool isOn);
    void OnChangeNotificationEvents(bool isOn);
    void OnChangeNotificationGroupInvitations(bool isOn);
    void OnChangeHidePresence(bool isOn);
    void OnChangeBlockGroupInvitations(bool isOn);
    void OnChangeBlockGroupInvitationsInDravcup(bool isOn);
    void OnClickClose() { Back(); }

private:
    DESCRIBED_PRIVATELY(AdvancedSettingsUI)
    void UpdateNotificationSubSettings();
    void ChangeNotificationSetting(bool UserNotificationSettings::* setting, bool isOn);
    void ChangePrivacySetting(bool User::* setting, bool isOn);

    Ref<Toggle> notificationToggle, notificationDailyOffersToggle, notificationEventsToggle,
        notificationGroupInvitationsToggle, hidePresenceToggle, blockGroupInvitationsToggle,
        blockGroupInvitationsInDravcupToggle;
    // Rows that depend on the one above them
    Ref<FadeGroup> disableGhostNamesCanvasGroup, notificationDailyOffersCanvasGroup,
        notificationEventsCanvasGroup, notificationGroupInvitationsCanvasGroup;
    Ref<Object> notificationRows, performanceLabel;
};
DESCRIBE_DERIVED(
    AdvancedSettingsUI, BaseUI, notificationToggle, notificationDailyOffersToggle, notificationEventsToggle,
    notificationGroupInvitationsToggle, hidePresenceToggle, blockGroupInvitationsToggle,
    blockGroupInvitationsInDravcupToggle, disableGhostNamesCanvasGroup, notificationDailyOffersCanvasGroup,
    notificationEventsCanvasGroup, notificationGroupInvitationsCanvasGroup, notificationRows,
    performanceLabel, OnChangeBlur, OnChangeDisableGhosts, OnChangeShowPerformanceStats, OnChangeNotification,
    OnChangeNotificationDailyOffers, OnChangeNotificationEvents, OnChangeNotificationGroupInvitations,
    OnChangeHidePresence, OnChangeBlockGroupInvitations, OnChangeBlockGroupInvitationsInDravcup, OnClickClose)

}
