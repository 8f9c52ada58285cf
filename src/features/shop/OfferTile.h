// The card of anything that is for sale: its picture, what it is or how many, and the price.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/records/economy/Shop.h"

namespace Brastel {

class OfferTile final : public Component {
public:
    // Forgets whatever it showed before.
    void Show(const ClaimableReward& reward, int price, VirtualCurrency currency, int oldPrice = 0);
    void ShowGift();  // in place of a price of 0
    // There is nothing more to buy.
    void ShowDone(const std::string& why);
    void ShowCount(int count, int maximum);
    void ShowNew(bool value) { newGo->SetActive(value); }

private:
    DESCRIBED_PRIVATELY(OfferTile)

    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> picture;
    Ref<Label> nameLabel, priceLabel, oldPriceLabel, doneLabel, countLabel;
    Ref<Object> priceGo, claimedGo, newGo;
};
DESCRIBE(
    OfferTile, rarityFrame, picture, nameLabel, priceLabel, oldPriceLabel, doneLabel, countLabel, priceGo,
    claimedGo, newGo)

}
