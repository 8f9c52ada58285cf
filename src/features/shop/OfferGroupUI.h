// Special offers that belong together: a tile of the shop, and the dialog behind it.
#pragma once

#include <optional>

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/shop/ShopSpecialOfferItem.h"

namespace Brastel {

// Works on its own copy of the offers, which UpdateUI thins out, so the list of the tile that
// opened it stays as it was.
class OfferGroupUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/offer_group";
    using BaseUI::Open;
    // The list must not be empty, as the title comes from its first offer.
    void Open(const std::vector<Offer>& newOffers);
    void UpdateUI();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(OfferGroupUI)

    Ref<Label> titleLabel;
    Ref<Object> offerContainer;

    std::vector<Offer> offers;
    // Empty until OnCreate, which has to run before UpdateUI reaches through it.
    std::optional<ItemPool<ShopSpecialOfferItem, Offer>> offerPool;
};
DESCRIBE_DERIVED(OfferGroupUI, BaseUI, titleLabel, offerContainer)

class ShopOfferGroupItem final : public Component, public IPoolItem<std::vector<Offer>> {
public:
    void Initialize(const std::vector<Offer>& data) override;
    // Goes by the first offer alone, so one time stands for the whole group. Initialize has to
    // come before it.
    void ShowTime() { timeLabel->SetText(GetTimeLeft(offers.front())); }  // as it passes
    void OnClickOpen() { Dialogs::Get<OfferGroupUI>().Open(offers); }

private:
    DESCRIBED_PRIVATELY(ShopOfferGroupItem)

    Ref<StaticBadge> badge;
    Ref<Label> nameLabel, timeLabel;
    Ref<StyledBox> backgroundImage, frameImage;
    Ref<RewardPicture> iconImage;

    std::vector<Offer> offers;
};
DESCRIBE(ShopOfferGroupItem, badge, nameLabel, timeLabel, backgroundImage, frameImage, iconImage, OnClickOpen)

}
