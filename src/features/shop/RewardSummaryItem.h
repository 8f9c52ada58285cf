// One thing of all that was in a box.
#pragma once

#include "engine/renderers/ParticleSystem.h"
#include "src/client/animation/AnimController.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/NumericValueAnimator.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class RewardSummaryItem final : public Component, public IPoolItem<RewardItem> {
public:
    void Initialize(const RewardItem& data) override;
    // RewardUI hides all rows this way first and then shows them one after the other.
    void Hide() { animController->SetAnimationInitialState("Show"); }
    void Show() { animController->PlayAnimation("Show"); }
    // Changes the item as well, so whoever needs the single amount has to read it before. Meant
    // for items that have an amount.
    void DoubleAmount();  // before the player's eyes

    const RewardItem& Item() const { return item; }

private:
    DESCRIBED_PRIVATELY(RewardSummaryItem)

    Ref<AnimController> animController;
    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> picture;
    Ref<Label> amountLabel;
    Ref<NumericValueAnimator> amountAnimator;
    Ref<ParticleSystem> increaseParticles;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;

    // The row's own copy: doubling it leaves the list that the row was filled from as it was.
    RewardItem item;
};
DESCRIBE(
    RewardSummaryItem, animController, rarityFrame, picture, amountLabel, amountAnimator, increaseParticles,
    valueChangeAudioPreset)

}
