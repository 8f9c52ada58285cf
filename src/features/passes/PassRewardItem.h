// One step of a season pass: what everybody gets there, and what its second track adds.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/economy/Pass.h"

namespace Brastel {

class PassUI;

struct PassRewardItemData {
    int index = 0;  // of the step
    int season = 0;
    PassStep step;
};

class PassRewardItem final : public Component, public IPoolItem<PassRewardItemData> {
public:
    void Initialize(const PassRewardItemData& data) override;
    void ShowDivider();  // behind the last step that was reached: with the way to skip the next one

    void OnClickClaim(bool paid);
    void OnClickRefill();  // the free reward once more, for a short time
    void OnClickSkip();

    PassRewardItemData Data;

private:
    DESCRIBED_PRIVATELY(PassRewardItem)
    UserPass& Own() const;
    bool IsClaimed(bool paid) const;
    std::string RefillKey() const;
    bool CanRefill() const;
    Routine CountDown();
    void Claim(bool paid, const std::string& chosenMaterialId);
    void Skip(bool isFree);

    Ref<Label> stepLabel;
    std::vector<Ref<Object>> fillObjects;  // seen once the step is reached
    Ref<ClaimableRewardItem> paidRewardItem, freeRewardItem;
    Ref<Object> freeRewardRefillButton;
    Ref<Label> freeRewardRefillButtonTimeLabel;
    Ref<Object> dividerGo, freeSkipsGo;
    Ref<Label> skipButtonLabel, freeSkipsLabel;
};
DESCRIBE(
    PassRewardItem, stepLabel, fillObjects, paidRewardItem, freeRewardItem, freeRewardRefillButton,
    freeRewardRefillButtonTimeLabel, dividerGo, freeSkipsGo, skipButtonLabel, freeSkipsLabel, OnClickClaim,
    OnClickRefill, OnClickSkip)

}
