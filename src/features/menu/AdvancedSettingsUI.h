// Switches for how the game looks and plays on this device, for notifications, and for who sees the player.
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

    // Of this device
    void OnChangeBlur(bool isOn);
    void OnChangeDisableGhosts(bool isOn);
    void OnChangeDisableGhostNames(bool isOn);
    void OnChangeRunBrowserDefaultTabGlobal(bool isOn);
    void OnChangeShowPerformanceStats(bool isOn);
    void OnChangeShowSpeedMeter(bool isOn);
    void OnChangeSaveUnfinishedRuns(bool isOn);
    void OnChangeDefaultKeyboardForNumericProperties(bool isOn);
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
    void UpdateDisableGhostsSubSettings();
    void UpdateNotificationSubSettings();
    void ChangeNotificationSetting(bool UserNotificationSettings::*setting, bool isOn);
    void ChangePrivacySetting(bool User::*setting, bool isOn);

    Ref<Toggle> blurToggle, disableGhostsToggle, disableGhostNamesToggle, runBrowserDefaultTabGlobalToggle,
        showPerformanceStatsToggle, showSpeedMeterToggle, saveUnfinishedRunsToggle,
        defaultKeyboardForNumericPropertiesToggle, notificationToggle, notificationDailyOffersToggle,
        notificationEventsToggle, notificationGroupInvitationsToggle, hidePresenceToggle,
        blockGroupInvitationsToggle, blockGroupInvitationsInDravcupToggle;
    // Rows that depend on the one above them
    Ref<FadeGroup> disableGhostNamesCanvasGroup, notificationDailyOffersCanvasGroup,
        notificationEventsCanvasGroup, notificationGroupInvitationsCanvasGroup;
    Ref<Object> performanceLabel;
};
DESCRIBE_DERIVED(AdvancedSettingsUI, BaseUI, blurToggle, disableGhostsToggle, disableGhostNamesToggle,
                 runBrowserDefaultTabGlobalToggle, showPerformanceStatsToggle, showSpeedMeterToggle,
                 saveUnfinishedRunsToggle, defaultKeyboardForNumericPropertiesToggle, notificationToggle,
                 notificationDailyOffersToggle, notificationEventsToggle, notificationGroupInvitationsToggle,
                 hidePresenceToggle, blockGroupInvitationsToggle, blockGroupInvitationsInDravcupToggle,
                 disableGhostNamesCanvasGroup, notificationDailyOffersCanvasGroup,
                 notificationEventsCanvasGroup, notificationGroupInvitationsCanvasGroup, performanceLabel,
                 OnChangeBlur, OnChangeDisableGhosts, OnChangeDisableGhostNames,
                 OnChangeRunBrowserDefaultTabGlobal, OnChangeShowPerformanceStats, OnChangeShowSpeedMeter,
                 OnChangeSaveUnfinishedRuns, OnChangeDefaultKeyboardForNumericProperties,
                 OnChangeNotification, OnChangeNotificationDailyOffers, OnChangeNotificationEvents,
                 OnChangeNotificationGroupInvitations, OnChangeHidePresence, OnChangeBlockGroupInvitations,
                 OnChangeBlockGroupInvitationsInDravcup, OnClickClose)

}
