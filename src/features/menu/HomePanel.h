// The play tab: who the player is, what there is to win, and all ways into a game.
//
// UpdateUI shows the session's data of that moment, so whoever changes them calls it. It does nothing while
// another tab is open.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/rewards/FlyingIcon.h"
#include "src/client/ui/rewards/PassBar.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel {

struct Pass;

class HomePanel final : public HomePanelBase {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void UpdateUI(bool firstUpdate) override;
    void HideLinkWarning() override { linkWarningGo->SetActive(false); }

    void OnClickPlayerIcon();
    void OnClickSkin();
    void OnClickProfile();
    void OnClickTrophyRoad();
    void OnClickPlay();
    void OnClickPractice();
    void OnClickLevelBrowser();
    void OnClickLobbies();
    void OnClickMenu();
    void OnClickPass();
    void OnClickLink();
    void OnClickFriends();
    void OnClickRefillTokens();
    void OnClickClaimAdOffer();
    void OnClickSecretSkinLeaderboard();

private:
    DESCRIBED_PRIVATELY(HomePanel)
    void TakeRaceResult();

    // The parts of UpdateUI.
    void ShowPlayer();
    void ShowFriends();
    Routine FollowTime();
    void ShowPass();
    void ShowTokens();
    void ShowAdOffer(bool firstUpdate);
    void ShowNotice();
    Routine GoOnline();
    Routine CountDownAdOffer();
    Routine AnimateTokens(RacePlayerResult result);

    void RefillTokens();
    void ClaimAdOffer(const std::string& chosenMaterialId);
    void TakeAdOffer(const ClaimableReward& offer, const std::string& chosenMaterialId);

    // The player
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, trophyLabel, friendsBadgeLabel;
    Ref<AnimController> friendsBadgeAnimController;
    Ref<Object> menuButton;
    // The pass
    Ref<Object> passButton, passComingSoonButton, previousPassGo, passReadyGo, passTokenTransform;
    Ref<BackgroundView> passBackgroundView;
    Ref<PassBar> passBar;
    Ref<Label> passSeasonLabel, tokensAvailableLabel, tokensRefreshLabel;
    Ref<FlyingIconAnimator> tokenIconAnimator;
    Ref<Object> tokenRefillGo;
    // The offer that the servers make now and then
    Ref<AnimController> adOfferAnimController;
    Ref<Image> adOfferIconImage;
    Ref<Label> adOfferTimeLabel;
    // At most one notice
    Ref<Object> cacheWarningGo, linkWarningGo, eventMessageGo;
    Ref<Label> eventMessageLabel;

    std::optional<RacePlayerResult> racePlayerResult;  // of the last race, until it has been shown
    std::string processedRaceId;
    int offlineStarts = 0;  // by itself, one after the other
    double nextStart = 0;   // in real time
};
DESCRIBE_DERIVED(
    HomePanel, Panel, playerIconView, skinView, displayNameLabel, clubLabel, trophyLabel, friendsBadgeLabel,
    friendsBadgeAnimController, menuButton, passButton, passComingSoonButton, previousPassGo, passReadyGo,
    passTokenTransform, passBackgroundView, passBar, passSeasonLabel, tokensAvailableLabel,
    tokensRefreshLabel, tokenIconAnimator, tokenRefillGo, adOfferAnimController, adOfferIconImage,
    adOfferTimeLabel, cacheWarningGo, linkWarningGo, eventMessageGo, eventMessageLabel, OnClickPlayerIcon,
    OnClickSkin, OnClickProfile, OnClickTrophyRoad, OnClickPlay, OnClickPractice, OnClickLevelBrowser,
    OnClickLobbies, OnClickMenu, OnClickPass, OnClickLink, OnClickFriends, OnClickRefillTokens,
    OnClickClaimAdOffer, OnClickSecretSkinLeaderboard)

}
