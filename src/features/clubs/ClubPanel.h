// The club tab of the menu. Who has no club finds one here; members see their club, its donations and its
// league.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/clubs/ClubLeaguePage.h"
#include "src/features/clubs/ClubListPage.h"
#include "src/features/clubs/ClubView.h"
#include "src/features/clubs/DonationsPage.h"
#include "src/features/clubs/OwnClubPage.h"

namespace Brastel {

class ClubPanel final : public ClubPanelBase {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void UpdateUI() override;
    void Renew() override;
    void LoadUserClub();  // and shows it

private:
    DESCRIBED_PRIVATELY(ClubPanel)
    void OnChooseTab(int index);
    void OnChooseSubtab(int index);
    void OnClickTabPageLeft() { SetTabPage(0); }
    void OnClickTabPageRight() { SetTabPage(1); }
    void OnClickClubMenu();
    void AskForUserClub();
    void SetTabPage(int page);
    void UpdateTabs();
    void ShowClubLog();
    void AskToLeaveClub();
    void LeaveClub();

    Ref<ToggleGroup> tabs;
    std::vector<Ref<Object>> tabToggles;  // in the order of ClubTab
    Ref<Object> tabPageLeftButton, tabPageRightButton, spinnerGo, clubGo, clubMenuButton;
    Ref<ClubView> clubView;
    Ref<ClubListPage> clubListPage;
    Ref<OwnClubPage> ownClubPage;
    Ref<DonationsPage> donationsPage;
    Ref<ClubLeaguePage> clubLeaguePage;

    int tabPage = 0;  // members have more tabs than fit side by side
    bool isLoading = false;
};
DESCRIBE_DERIVED(
    ClubPanel, Panel, tabs, tabToggles, tabPageLeftButton, tabPageRightButton, spinnerGo, clubGo,
    clubMenuButton, clubView, clubListPage, ownClubPage, donationsPage, clubLeaguePage, OnChooseTab,
    OnChooseSubtab, OnClickTabPageLeft, OnClickTabPageRight, OnClickClubMenu)

}
