/*
 * Fills one row of a reward's summary, with an amount or the word for new, and can double that
 * amount later.
 */
#include "src/features/shop/RewardSummaryItem.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RewardSummaryItem)

void RewardSummaryItem::Initialize(const RewardItem& data) {
    item = data;
    rarityFrame->Show(item.GetRarity());
    picture->Show(item);
    if (item.HasAmount()) {
        amountAnimator->SetValue(item.amount, 0, 0);
    } else {
        amountLabel->SetText(Localization::Get("new"));
    }
}

void RewardSummaryItem::DoubleAmount() {
    // Runs from 15 to 30, say; the item follows afterwards, as both ends are worked out from the
    // old amount.
    amountAnimator->Animate(item.amount, item.amount * 2, 0, 0, valueChangeAudioPreset, 0.5f);
    item.amount *= 2;
    increaseParticles->Play();
}

}
