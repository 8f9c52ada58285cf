// Opens a reward before the player's eyes, thing by thing. A box is opened first, and all of it is shown
// together at the end. Every tap goes on to the next step.
//
// The reward is the player's already. Only when all of it was seen does it leave the list of those that are
// still to be shown: who quits before sees it again.
#pragma once

#include <optional>

#include "engine/data/DateTime.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/rewards/RarityBadge.h"
#include "src/features/shop/RewardSummaryItem.h"

namespace Brastel {

class RewardUI final : public RewardUIBase {
public:
    using BaseUI::Open;
    void Open(const Reward& newReward) override;
    void Back() override {}

    void OnClickNext() { Next(); }
    void OnClickDuplicateReward();  // of its materials, once a day

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RewardUI)

    void Next();
    void HideAll();
    void RewardShown();
    void GoOn();  // to what the reward has made possible
    void RaiseStarShopAlerts() const;

    void ShowBoxPart(Image& image, const char* part) const;

    // The steps. Each is cut short by the next.
    Routine ShowBox();
    Routine OpenBox();
    Routine ShowItem(size_t index);
    Routine CountMaterial(RewardItem item);
    Routine CountUp(int amount);
    Routine ShowSummary();
    Routine HintAtTap(const char* text);  // for whoever waits
    void ShowBadge(const RewardItem& item);
    void ShowLight(const RewardItem& item);  // the rarer, the more it shines
    void PlaySound(const std::shared_ptr<const AudioPreset>& preset);
    bool CanDuplicate() const;
    void DuplicateReward();  // asks for it
    void Duplicate();

    Ref<Image> light;  // behind all
    Ref<AnimController> tapHintAnimController;
    Ref<Label> tapHintLabel;
    Ref<ParticleSystem> unlockParticles;
    // The box
    Ref<AnimController> boxAnimController;
    Ref<Image> boxBody, boxLid;
    // A thing of it
    Ref<AnimController> rewardItemAnimController;
    Ref<Label> rewardItemNameLabel, rewardItemAmountLabel;
    Ref<RarityBadge> rewardItemRarityBadge;
    Ref<RewardPicture> rewardItemPicture;
    Ref<TrailPreview> rewardItemTrailPreview;
    Ref<AnimController> rewardItemProgressAnimController;
    Ref<NumericValueAnimator> rewardItemProgressAnimator;
    Ref<AnimController> remainingItemsAnimController;
    Ref<Label> remainingItemsLabel;
    // All of them
    Ref<AnimController> summaryAnimController;
    Ref<Object> summaryItemContainer, summaryDuplicateRewardButton;

    std::shared_ptr<const AudioPreset> boxShowAudioPreset, boxOpenAudioPreset, rewardItemShowAudioPreset,
        valueChangeAudioPreset;

    Reward reward;
    std::vector<RewardItem> sortedItems;  // as they are shown
    bool isBox = false, boxShown = false, boxOpened = false, summaryShown = false, closing = false;
    size_t itemIndex = 0;
    AudioInstance audioInstance;
    std::optional<ItemPool<RewardSummaryItem, RewardItem>> summaryItemPool;
    DateTime lastDuplicationDate = UNIX_EPOCH;
};
DESCRIBE_DERIVED(
    RewardUI, BaseUI, light, unlockParticles, tapHintAnimController, tapHintLabel, boxAnimController, boxBody,
    boxLid, rewardItemAnimController, rewardItemNameLabel, rewardItemAmountLabel, rewardItemRarityBadge,
    rewardItemPicture, rewardItemTrailPreview, rewardItemProgressAnimController, rewardItemProgressAnimator,
    remainingItemsAnimController, remainingItemsLabel, summaryAnimController, summaryItemContainer,
    summaryDuplicateRewardButton, boxShowAudioPreset, boxOpenAudioPreset, rewardItemShowAudioPreset,
    valueChangeAudioPreset, OnClickNext, OnClickDuplicateReward)

}
