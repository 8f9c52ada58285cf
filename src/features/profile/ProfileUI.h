// The popup that shows one player: their character, what they have reached, their ranked results and the
// levels that they have made. Whoever opens it has fetched the profile.
//
// It is a frame around three pages, which are filled when they are shown.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/features/profile/ProfileLevelsPage.h"
#include "src/features/profile/ProfileRankedPage.h"
#include "src/features/profile/ProfileStatsPage.h"

namespace Brastel {

class ProfileUI final : public ProfileUIBase {
public:
    void Open(
        std::shared_ptr<Brastel::UserProfile> userProfile, bool fromHome, ProfileTab tab,
        ProfileRankedSubtab rankedSubtab) override;
    void ClearCache() override { levelsPage->ClearCache(); }
    void UpdateUI() override;
    void UpdateHeaderUI() override;
    void UpdateUserInfoUI();  // without the characters, which then go on running

    TrailPreview& Preview() const { return *trailPreview; }

    bool FromHome = false;  // the player's own, which can be changed

private:
    DESCRIBED_PRIVATELY(ProfileUI)
    using ProfileUIBase::Open;
    void OnChooseTab(int index);
    void OnClickEditPlayerIcon();
    void OnClickEditDisplayName();
    void OnClickEditProfileBackground();
    void OnClickEditProfileShowcases();
    void OnClickShowClub();

    Ref<ToggleGroup> tabs;
    Ref<Object> rankedToggle;
    Ref<ProfileStatsPage> statsPage;
    Ref<ProfileRankedPage> rankedPage;
    Ref<ProfileLevelsPage> levelsPage;

    Ref<TrailPreview> trailPreview;
    Ref<BackgroundView> backgroundView;
    Ref<PlayerIconView> playerIconView;
    Ref<Label> displayNameLabel, clubLabel;
    Ref<Object> clubGo;
    Ref<LeagueIcon> leagueIcon;
    std::vector<Ref<Object>> localObjects;  // only in the own profile

    ProfileTab currentTab{};
};
DESCRIBE_DERIVED(
    ProfileUI, BaseUI, tabs, rankedToggle, statsPage, rankedPage, levelsPage, trailPreview, backgroundView,
    playerIconView, displayNameLabel, clubLabel, clubGo, leagueIcon, localObjects, OnChooseTab,
    OnClickEditPlayerIcon, OnClickEditDisplayName, OnClickEditProfileBackground, OnClickEditProfileShowcases,
    OnClickShowClub)

}
