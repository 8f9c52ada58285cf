/*
 * Sells boxes, coins and token doublers for diamonds. A tap opens the confirmation dialog, whose
 * callback sends the request, and the success callback ends in TakeOver before the purchase is
 * logged. Label, dialog and local booking read the same constants, so a price is changed in one
 * place. For boxes and coins, the item's index picks the entry.
 */
#include "src/features/shop/ShopFixedItem.h"

#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ShopBoxItem)
REGISTER_COMPONENT(ShopCoinItem)
REGISTER_COMPONENT(ShopTokenDoublerItem)

namespace {

using enum VirtualCurrency;

// The common end of the three purchases. It runs on success alone, so no diamonds leave the local
// balance for a failed request. The price is booked before the shop is refreshed.
void TakeOver(int price, const std::shared_ptr<Reward>& reward) {
    Spend(price, DIAMONDS);
    RevealReward(reward);
    RefreshShop();
}

// The index goes to the server, picks the price and is cast to the reward type. These orders must
// stay in step, or a box is booked at the price of another.
void BuyBox(int index) {
    ShopService::BuyBox(
        index, WhenAnswered(
                   [=] { BuyBox(index); },
                   [=](std::shared_ptr<Reward> reward) {
                       TakeOver(Constants::SHOP_BOX_PRICES[size_t(index)], reward);
                       Analytics::LogEvent(
                           Analytics::EVENT_BUY_BOX, {{"claimable_reward_type", ClaimableRewardType(index)}});
                   }));
}

void BuyCoins(int index) {
    ShopService::BuyCoins(
        index, WhenAnswered(
                   [=] { BuyCoins(index); },
                   [=](std::shared_ptr<Reward> reward) {
                       // No range check here: the index has already passed through at() in
                       // ShopCoinItem::OnClickBuy.
                       TakeOver(Constants::SHOP_COIN_PRICES[size_t(index)], reward);
                       Analytics::LogEvent(Analytics::EVENT_BUY_COINS, {{"index", index}});
                   }));
}

void BuyTokenDoublers() {
    ShopService::BuyTokenDoublers(WhenAnswered(BuyTokenDoublers, [](std::shared_ptr<Reward> reward) {
        TakeOver(Constants::SHOP_TOKEN_DOUBLER_PRICE, reward);
        Analytics::LogEvent(Analytics::EVENT_BUY_TOKEN_DOUBLERS);
    }));
}

}

// at() throws for an index outside the price list, so the described index must fit its length.
void ShopBoxItem::OnEnable() {
    priceLabel->SetText(GetPriceText(Constants::SHOP_BOX_PRICES.at(size_t(index)), DIAMONDS));
}

// The callback copies the number instead of holding the item, so it doesn't depend on the item
// still being there.
void ShopBoxItem::OnClickBuy() {
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmBoxPurchase(
        ClaimableRewardType(index), Constants::SHOP_BOX_PRICES.at(size_t(index)), DIAMONDS,
        [index = index] { BuyBox(index); });
}

void ShopCoinItem::OnEnable() {
    amountLabel->SetText(std::to_string(Constants::SHOP_COIN_AMOUNTS.at(size_t(index))));
    priceLabel->SetText(GetPriceText(Constants::SHOP_COIN_PRICES.at(size_t(index)), DIAMONDS));
}

void ShopCoinItem::OnClickBuy() {
    // Text names count from 1, the lists from 0: index 0 asks for "coins_1".
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmCoinsPurchase(
        "coins_" + std::to_string(index + 1), Constants::SHOP_COIN_AMOUNTS.at(size_t(index)),
        Constants::SHOP_COIN_PRICES.at(size_t(index)), DIAMONDS, [index = index] { BuyCoins(index); });
}

// Also called by ShopPanel::UpdateUI, as the number owned changes while the item stays enabled.
void ShopTokenDoublerItem::UpdateUI() {
    const int owned = Session().UserInventory->tokenDoublers;
    remainingLabel->SetText(
        Localization::Get("remaining_x", TaggedText{"<color=#00FF66>" + std::to_string(owned) + "</color>"}));
    descriptionLabel->SetText(
        Localization::Get("token_doubler_description", Constants::SHOP_TOKEN_DOUBLER_AMOUNT));
    priceLabel->SetText(GetPriceText(Constants::SHOP_TOKEN_DOUBLER_PRICE, DIAMONDS));
}

void ShopTokenDoublerItem::OnClickBuy() {
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmTokenDoublersPurchase(
        Constants::SHOP_TOKEN_DOUBLER_AMOUNT, Constants::SHOP_TOKEN_DOUBLER_PRICE, DIAMONDS,
        BuyTokenDoublers);
}

}
