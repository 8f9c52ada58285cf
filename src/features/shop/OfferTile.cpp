/*
 * Sets up the card for one thing on sale. Show comes first, since it resets the marks that the
 * other methods set; ShowGift, ShowDone and ShowCount then change single parts of it.
 */
#include "src/features/shop/OfferTile.h"

#include "engine/widgets/StyledBox.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(OfferTile)

namespace {

// The picture tells what is counted.
std::string GetCaption(const ClaimableReward& reward) {
    using enum ClaimableRewardType;
    // The range relies on the order of the enum: a type put between COINS and PLATINUM_TROPHIES
    // would be counted too. Fifty of a counted type read as 50, other rewards by their text.
    const bool isCounted = (reward.type >= COINS && reward.type <= PLATINUM_TROPHIES) ||
                           reward.type == STARS || reward.type == MATERIAL ||
                           reward.type == CHOOSABLE_MATERIAL;
    return isCounted ? std::to_string(reward.amount) : reward.GetText();
}

}

void OfferTile::Show(const ClaimableReward& reward, int price, VirtualCurrency currency, int oldPrice) {
    rarityFrame->SetFlat(false);
    rarityFrame->Show(reward.GetRarity());
    picture->Show(reward);
    nameLabel->SetText(GetCaption(reward));
    priceGo->Get<StyledBox>()->SetStyle(currency == VirtualCurrency::COINS ? "quiet button" : "button");
    priceLabel->SetText(price < 1 ? Localization::Get("free") : GetPriceText(price, currency));
    // A price of 80 with an old price of 100 shows both; a free offer, or an old price of 0, hides
    // the old one.
    oldPriceLabel->object->SetActive(price >= 1 && oldPrice >= 1);
    oldPriceLabel->SetText(std::to_string(oldPrice));
    priceGo->SetActive(true);
    doneLabel->object->SetActive(false);
    claimedGo->SetActive(false);
    countLabel->object->SetActive(false);
    newGo->SetActive(false);
}

void OfferTile::ShowGift() {
    priceGo->Get<StyledBox>()->SetStyle("main button");
    priceLabel->SetText("<sprite name=\"epic_supporter\"> " + Localization::Get("get"));
}

void OfferTile::ShowDone(const std::string& why) {
    rarityFrame->SetFlat(true);
    picture->Fade();
    priceGo->SetActive(false);
    oldPriceLabel->object->SetActive(false);
    doneLabel->object->SetActive(true);
    doneLabel->SetText(why);
    claimedGo->SetActive(true);
}

void OfferTile::ShowCount(int count, int maximum) {
    // With a maximum of 1 the count stays hidden; one of three reads as 1/3.
    countLabel->object->SetActive(maximum >= 2);
    countLabel->SetText(std::to_string(count) + "/" + std::to_string(maximum));
}

}
