/*
 * Shows a profile in a frame with a header and three pages. Open stores the shared profile,
 * whether it is the player's own and the wanted tab, and then fills the header and the page of
 * that tab. Choosing a tab goes through UpdateUI again, which fills just the page that becomes
 * visible. Badge items look this dialog up while they are being filled and read FromHome and
 * UserProfile from it, so both must be set before UpdateUI.
 */
#include "src/features/profile/ProfileUI.h"

#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/features/profile/ChangeDisplayNameUI.h"
#include "src/features/profile/ProfileBackgroundUI.h"
#include "src/features/profile/ProfileShowcaseListUI.h"
#include "src/shared/records/players/UserProfile.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileUI)

void ProfileUI::Open(
    std::shared_ptr<Brastel::UserProfile> userProfile, bool fromHome, ProfileTab tab,
    ProfileRankedSubtab rankedSubtab) {
    // Comes first because the badge items filled below find this dialog through Dialogs::FindOpen.
    BaseUI::Open();
    UserProfile = std::move(userProfile);
    FromHome = fromHome;
    currentTab = tab;
    // Set before UpdateUI, which may show the ranked page at once.
    rankedPage->CurrentSubtab = rankedSubtab;
    // The levels page may still hold what it loaded for the player shown before.
    ClearCache();
    rankedToggle->SetActive(UserProfile->userRanked.has_value());
    UpdateHeaderUI();
    UpdateUI();
    Analytics::LogEvent(
        fromHome ? Analytics::EVENT_VIEW_LOCAL_PROFILE : Analytics::EVENT_VIEW_REMOTE_PROFILE);
}

// --- The player -------------------------------------------------------------------------------------------

void ProfileUI::UpdateHeaderUI() {
    const Brastel::UserProfile& profile = *UserProfile;
    // The three lists run in parallel: the same index in each belongs to the same character. Index
    // 0 is what the player wears now.
    std::vector<std::string> skins{profile.skin}, trails{profile.trail},
        secondaryTrails{profile.secondaryTrail};
    for (const CosmeticShowcase& showcase : profile.showcases) {
        // Skips the showcase in all three lists at once, so they stay equally long. With two
        // showcases, one of them enabled, each list ends up with two entries.
        if (!showcase.enabled) continue;
        skins.push_back(showcase.skin);
        trails.push_back(showcase.trail);
        secondaryTrails.push_back(showcase.secondaryTrail);
    }
    trailPreview->Initialize(skins, trails, secondaryTrails);
    backgroundView->object->SetActive(!profile.profileBackground.empty());
    if (!profile.profileBackground.empty()) backgroundView->Initialize(profile.profileBackground);
    for (const Ref<Object>& one : localObjects) one->SetActive(FromHome);
    UpdateUserInfoUI();
}

void ProfileUI::UpdateUserInfoUI() {
    const Brastel::UserProfile& profile = *UserProfile;
    playerIconView->Initialize(profile.playerIcon);
    displayNameLabel->SetText(profile.displayName);
    clubGo->SetActive(!profile.clubName.empty());
    clubLabel->SetText(profile.clubName);
    leagueIcon->InitializeLeague(profile.league);
}

void ProfileUI::OnClickEditPlayerIcon() { Dialogs::Get<PlayerIconUIBase>().Open(); }
void ProfileUI::OnClickEditDisplayName() { Dialogs::Get<ChangeDisplayNameUI>().Open(); }
void ProfileUI::OnClickEditProfileBackground() { Dialogs::Get<ProfileBackgroundUI>().Open(); }
void ProfileUI::OnClickEditProfileShowcases() { Dialogs::Get<ProfileShowcaseListUI>().Open(); }
void ProfileUI::OnClickShowClub() {
    if (!UserProfile->clubId.empty()) TooltipBuilder::ShowClub(UserProfile->clubId);
}

// --- Pages ------------------------------------------------------------------------------------------------

void ProfileUI::OnChooseTab(int index) {
    // The index of the toggle is taken as the value of the enum, so the toggles have to stand in
    // the order of ProfileTab.
    currentTab = ProfileTab(index);
    UpdateUI();
}

void ProfileUI::UpdateUI() {
    // Without notification, as OnChooseTab would otherwise be called and lead back into UpdateUI.
    tabs->ChooseWithoutNotify(int(currentTab));
    statsPage->object->SetActive(currentTab == ProfileTab::STATS);
    rankedPage->object->SetActive(currentTab == ProfileTab::RANKED);
    levelsPage->object->SetActive(currentTab == ProfileTab::LEVELS);
    if (currentTab == ProfileTab::STATS) statsPage->UpdateUI(*UserProfile, FromHome);
    if (currentTab == ProfileTab::RANKED) rankedPage->Show(UserProfile);
    if (currentTab == ProfileTab::LEVELS) levelsPage->Show(UserProfile->id);
}

}
