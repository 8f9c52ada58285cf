// A special offer: several things for one price, for some days.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/session/Badge.h"
#include "src/client/ui/rewards/OfferRewardItem.h"
#include "src/shared/records/economy/Offer.h"

namespace Brastel {

std::string GetTimeLeft(const Offer& offer);

class ShopSpecialOfferItem final : public Component, public IPoolItem<Offer> {
public:
    void Initialize(const Offer& data) override;
    void ShowTime() { timeLabel->SetText(GetTimeLeft(offer)); }  // as it passes
    void SetHeader(const std::string& text);  // in place of its name; none when it is empty

    void OnClickBuy();
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(ShopSpecialOfferItem)
    void ShowDescription();
    void ShowPrice();

    Ref<Object> headerGo;
    Ref<StaticBadge> badge;
    Ref<Label> nameLabel, timeLabel, descriptionLabel;
    Ref<StyledBox> backgroundImage, frameImage;
    Ref<Object> rewardContainer;
    Ref<StyledBox> price;
    Ref<Label> priceLabel, oldPriceLabel, valueLabel;
    Ref<Object> claimedGo, valueGo, infoButton;
    std::vector<Ref<Object>> snowObjects, easterObjects;

    Offer offer;
    std::optional<ItemPool<OfferRewardItem, ClaimableReward>> rewardPool;
};
DESCRIBE(
    ShopSpecialOfferItem, headerGo, badge, nameLabel, timeLabel, descriptionLabel, backgroundImage,
    frameImage, rewardContainer, price, priceLabel, oldPriceLabel, valueLabel, claimedGo, valueGo, infoButton,
    snowObjects, easterObjects, OnClickBuy, OnClickInfo)

// The colours of an offer; what can't be read as one gives the palette's.
Color GetBackgroundColor(const Offer& offer);
Color GetFrameColor(const Offer& offer);
bool IsOffered(const Offer& offer);  // neither bought nor over

}
