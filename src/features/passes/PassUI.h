// The season pass: steps that tokens climb, and boxes for those who have come to its end. The pass of the
// season before can still be claimed here.
#pragma once

#include <optional>

#include "engine/controls/ScrollView.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/rewards/PassBar.h"
#include "src/features/passes/PassRewardItem.h"

namespace Brastel {

class PassUI final : public PassUIBase {
public:
    void Open() override;
    void UpdateUI();
    void ScrollToLastUnlocked() { Run(Scroll()); }

    void OnClickPrevSeason();  // the other one
    void OnClickClaimEndReward();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(PassUI)
    const Pass& Shown() const { return *passes[selectedIndex]; }
    UserPass& Own() const;
    int Step() const;  // never beyond the last one
    Routine Scroll();
    void ClaimEndReward(int season);

    Ref<BackgroundView> backgroundView;
    Ref<Label> titleLabel, endsInLabel;
    Ref<PassBar> passBar;
    Ref<Object> prevSeasonButton;
    Ref<Label> prevSeasonButtonLabel;
    Ref<ScrollView> scrollRect;
    Ref<Object> rewardContainer, endGo;
    Ref<ClaimableRewardItem> endRewardItem;
    Ref<Label> endRewardDescriptionLabel;

    std::vector<const Pass*> passes;  // oldest first
    size_t selectedIndex = 0;
    std::optional<ItemPool<PassRewardItem, PassRewardItemData>> rewardPool;
};
DESCRIBE_DERIVED(
    PassUI, BaseUI, backgroundView, titleLabel, endsInLabel, passBar, prevSeasonButton, prevSeasonButtonLabel,
    scrollRect, rewardContainer, endGo, endRewardItem, endRewardDescriptionLabel, OnClickPrevSeason,
    OnClickClaimEndReward)

}
