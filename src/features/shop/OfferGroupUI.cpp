/*
 * Fills the tile of a group of offers and the dialog that lists them. Both take the group's name
 * from its first offer, so neither may be given an empty list.
 */
#include "src/features/shop/OfferGroupUI.h"

#include "src/client/session/DataController.h"
#include "src/shared/core/Find.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ShopOfferGroupItem)
REGISTER_COMPONENT(OfferGroupUI)

void ShopOfferGroupItem::Initialize(const std::vector<Offer>& data) {
    offers = data;
    const Offer& first = offers.front();
    badge->SetKey("offerGroups_" + first.group);
    nameLabel->SetText(Localization::Get(first.names));
    // Reads the first of the stored offers, so it has to come after they are set.
    ShowTime();
    backgroundImage->SetColor(GetBackgroundColor(first));
    frameImage->SetColor(GetFrameColor(first));
    iconImage->ShowSprite(first.GetGroupSprite());
}

void OfferGroupUI::OnCreate() { offerPool.emplace(*offerContainer); }

void OfferGroupUI::Open(const std::vector<Offer>& newOffers) {
    BaseUI::Open();
    offers = newOffers;
    titleLabel->SetText(Localization::Get(offers.front().names));
    UpdateUI();
}

void OfferGroupUI::UpdateUI() {
    // What is no longer offered leaves the dialog's list until Open brings a new one; with none
    // left the dialog closes.
    std::erase_if(offers, [](const Offer& offer) { return !IsOffered(offer); });
    if (offers.empty()) return Close();
    offerPool->Set(offers);
    const auto& rows = offerPool->GetActiveItems();
    for (size_t n = 0; n < rows.size(); ++n) rows[n]->SetHeader(n == 0 ? Localization::Get("items") : "");
}

}
