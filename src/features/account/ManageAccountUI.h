// Signing out, deleting the account, and what else the player is known by: codes tie the account to the chat
// server and open the statistics page.
#pragma once

#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

DESCRIBED_ENUM(ManageAccountTab, ACCOUNT, OTHER)

class ManageAccountUI final : public ManageAccountUIBase {
public:
    void Open() override;

private:
    DESCRIBED_PRIVATELY(ManageAccountUI)
    void OnChooseTab(int index);
    void OnClickAccountLogout();
    void OnClickAccountDeleteAccount();
    void OnClickOtherLinkDiscord();
    void OnClickOtherUnlinkDiscord();
    void OnClickOtherDravStatsLogin();
    void UpdateUI();

    Ref<ToggleGroup> tabs;
    Ref<Object> accountPage, otherPage;
    Ref<TextField> otherDiscordCodeInputField, otherDravStatsCodeInputField;

    ManageAccountTab currentTab{};
};
DESCRIBE_DERIVED(
    ManageAccountUI, BaseUI, tabs, accountPage, otherPage, otherDiscordCodeInputField,
    otherDravStatsCodeInputField, OnChooseTab, OnClickAccountLogout, OnClickAccountDeleteAccount,
    OnClickOtherLinkDiscord, OnClickOtherUnlinkDiscord, OnClickOtherDravStatsLogin)

}
