// What the shop always sells for diamonds: boxes, piles of coins and token doublers.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

class ShopBoxItem final : public Component {
public:
    void OnEnable() override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ShopBoxItem)

    Ref<Label> priceLabel;
    int index = 0;  // in the price list, which is also the type of the box
};
DESCRIBE(ShopBoxItem, priceLabel, index, OnClickBuy)

class ShopCoinItem final : public Component {
public:
    void OnEnable() override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ShopCoinItem)

    Ref<Label> amountLabel, priceLabel;
    int index = 0;  // in the price list
};
DESCRIBE(ShopCoinItem, amountLabel, priceLabel, index, OnClickBuy)

class ShopTokenDoublerItem final : public Component {
public:
    void OnEnable() override { UpdateUI(); }
    void UpdateUI();
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ShopTokenDoublerItem)

    Ref<Label> remainingLabel, descriptionLabel, priceLabel;
};
DESCRIBE(ShopTokenDoublerItem, remainingLabel, descriptionLabel, priceLabel, OnClickBuy)

}
