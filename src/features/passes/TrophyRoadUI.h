// The trophy road, from the bottom up: what trophies unlock, and the leagues on the way.
#pragma once

#include <optional>

#include "engine/controls/ScrollView.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/economy/TrophyRoad.h"

namespace Brastel {

// What a row needs to draw itself; TrophyRoadUI::UpdateUI fills one for each reward in the
// catalogue.
struct TrophyRoadRewardItemData {
    // Counts from the start of the road, while the rows run the other way: of ten rewards, the top
    // row has index 9.
    int index = 0;  // on the road
    TrophyRoadReward reward;
};

// A pooled row for one reward. Initialize must set everything that can differ, since the row may
// have shown another reward before.
class TrophyRoadRewardItem final : public Component, public IPoolItem<TrophyRoadRewardItemData> {
public:
    void Initialize(const TrophyRoadRewardItemData& data) override;
    void OnClickClaim();
    void ShowDivider(bool value) { dividerGo->SetActive(value); }  // how far the player has come
    // Looked up in the inventory at each call and not stored, so it is up to date after a claim.
    TrophyRoadRewardState State() const;

    TrophyRoadRewardItemData Data;

private:
    DESCRIBED_PRIVATELY(TrophyRoadRewardItem)

    Ref<Label> trophyLabel;
    std::vector<Ref<Object>> fillObjects;  // seen once it is reached
    Ref<LeagueIcon> leagueIcon;
    Ref<Label> leagueDescriptionLabel;
    Ref<ClaimableRewardItem> claimableRewardItem;
    Ref<Object> dividerGo;
};
DESCRIBE(
    TrophyRoadRewardItem, trophyLabel, fillObjects, leagueIcon, leagueDescriptionLabel, claimableRewardItem,
    dividerGo, OnClickClaim)

class TrophyRoadUI final : public TrophyRoadUIBase {
public:
    void Open() override;
    // Also called when a claim is answered while the road is open; it doesn't scroll.
    void UpdateUI();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(TrophyRoadUI)
    TrophyRoadRewardItem* FindHighestReached() const;
    void MarkAsSeen();
    Routine ScrollToLastUnlocked();

    Ref<Label> trophyLabel;
    Ref<ScrollView> scrollRect;
    Ref<Object> rewardContainer, startGo, startFillGo;

    // Empty until OnCreate, because the pool needs rewardContainer; UpdateUI must not run before
    // that.
    std::optional<ItemPool<TrophyRoadRewardItem, TrophyRoadRewardItemData>> rewardPool;
};
DESCRIBE_DERIVED(TrophyRoadUI, BaseUI, trophyLabel, scrollRect, rewardContainer, startGo, startFillGo)

}
