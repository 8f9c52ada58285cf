/*
 * Fills the card of one special offer and leads the player from a click on it to the purchase.
 * Initialize copies the offer, and the widgets are filled from that copy. A click passes through
 * several gates in turn: nothing left to own, no longer offered, a question when there is a
 * warning, and a price confirmation unless it is free. Buy then asks the server, and only a
 * successful answer changes the session. The later steps hold their own copy of the offer, so they
 * don't depend on the card, which can be given another offer meanwhile.
 */
#include "src/features/shop/ShopSpecialOfferItem.h"

#include <algorithm>

#include "engine/data/ColorText.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/economy/RewardInfo.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/shop/OfferGroupUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/economy/BoxBlueprints.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(ShopSpecialOfferItem)

namespace {

bool IsOwned(const ClaimableReward& reward) { return reward.IsOwned(*Session().UserInventory); }
// An offer without rewards counts as owned too, since all_of is true for an empty list.
bool IsAllOwned(const Offer& offer) { return std::ranges::all_of(offer.rewards, IsOwned); }
bool HasEpicBox(const Offer& offer) {
    return FindBy(offer.rewards, &ClaimableReward::type, ClaimableRewardType::MEGA_BOX_EPIC);
}

// What the player should know before paying; empty when all is as it seems.
std::string GetWarning(const Offer& offer) {
    // An offer with an epic box is judged by its box alone. No warning while the EPIC list has
    // entries; otherwise the text depends on whether the RARE list still has some. The test for
    // owned rewards below is reached only without such a box.
    if (HasEpicBox(offer)) {
        const UserInventory& inventory = *Session().UserInventory;
        if (!GetBlueprintsInBoxes(inventory, Rarity::EPIC).empty()) return "";
        return !GetBlueprintsInBoxes(inventory, Rarity::RARE).empty()
                   ? "offer_warning_all_blueprints_owned_get_rare"
                   : "offer_warning_all_blueprints_owned_get_coins";
    }
    // One owned reward is enough here: OnClickBuy has already turned away offers that are owned
    // entirely.
    return std::ranges::any_of(offer.rewards, IsOwned) ? "offer_warning_some_items_owned" : "";
}

void Refresh() {
    RefreshShop();
    if (auto* group = Dialogs::FindOpen<OfferGroupUI>()) group->UpdateUI();
}

// The shop may have been open for longer than the offer lasts.
bool CheckOffered(const Offer& offer) {
    // Asked at the click and again in Buy, because the offer can run out while a question or the
    // confirmation is open.
    if (IsOffered(offer)) return true;
    Refresh();
    ToastController::Instance().Show(GetText(ShopServiceResult::OFFER_INACTIVE));
    return false;
}

void Buy(const Offer& offer) {
    if (!CheckOffered(offer)) return;
    // Both callbacks run after this call has returned, so [=] copies the offer behind the
    // reference. The first one starts Buy over, which checks again that the offer still stands.
    ShopService::BuyOffer(
        offer.id, WhenAnswered(
                      [=] { Buy(offer); },
                      [=](std::vector<Reward> rewards) {
                          // Payment and the purchased id are entered before Refresh, so that the
                          // shop is redrawn from the new state.
                          Spend(offer.price, offer.GetCurrency());
                          Session().UserInventory->purchasedOffers.push_back(offer.id);
                          RevealRewards(rewards);
                          Refresh();
                          Analytics::LogEvent(Analytics::EVENT_BUY_OFFER, {{"offer_id", offer.id}});
                      }));
}

void ConfirmPrice(const Offer& offer) {
    // Any price below 1 is free, as in ShowPrice, and needs no confirmation.
    if (offer.price < 1) return Buy(offer);
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmPackPurchase(
        Localization::Get(offer.names), offer.rewards, offer.price, offer.GetCurrency(), [=] { Buy(offer); });
}

}

Color GetBackgroundColor(const Offer& offer) {
    return ParseColor(offer.backgroundColor, PaletteColor("defaultOfferBackgroundColor"));
}
Color GetFrameColor(const Offer& offer) {
    return ParseColor(offer.frameColor, PaletteColor("defaultOfferFrameColor"));
}

std::string GetTimeLeft(const Offer& offer) {
    return StringUtils::GetDurationString(offer.endDate - ServerTime::Now(), DurationFormat::ABBREVIATION);
}

bool IsOffered(const Offer& offer) {
    // Compared by id, since the caller holds a copy of the offer. Offers inside groups count as
    // well as single ones.
    const auto isIt = [&](const Offer& each) { return each.id == offer.id; };
    const DataController& data = Session();
    return std::ranges::any_of(data.GetAllActiveSingleOffers(), isIt) ||
           std::ranges::any_of(data.GetActiveOfferGroups(), [&](const auto& group) {
               return std::ranges::any_of(group, isIt);
           });
}

// --- What it looks like

void ShopSpecialOfferItem::Initialize(const Offer& data) {
    offer = data;
    // Created at the first call and kept, so a card that gets another offer reuses its reward
    // items.
    if (!rewardPool) rewardPool.emplace(*rewardContainer);
    badge->SetKey("offers_" + offer.id);
    SetHeader(Localization::Get(offer.names));
    ShowTime();
    backgroundImage->SetColor(GetBackgroundColor(offer));
    frameImage->SetColor(GetFrameColor(offer));
    ShowDescription();
    ShowPrice();
    valueGo->SetActive(offer.value >= 1 && !IsAllOwned(offer));
    valueLabel->SetText(Localization::Get("x_value", offer.value));
    rewardPool->Set(offer.rewards);
    // The first item goes without a plus: of three rewards, the second and third show one.
    for (const auto& item : rewardPool->GetActiveItems())
        item->ShowPlus(item != rewardPool->GetActiveItems().front());
    infoButton->SetActive(std::ranges::any_of(offer.rewards, HasRewardInfo));
    // The decoration hangs on the id alone, and case matters: "christmas_pack" brings snow,
    // "Christmas_pack" doesn't.
    for (const Ref<Object>& flake : snowObjects)
        flake->SetActive(offer.id.find("christmas") != std::string::npos);
    for (const Ref<Object>& egg : easterObjects) egg->SetActive(offer.id.find("easter") != std::string::npos);
}

void ShopSpecialOfferItem::SetHeader(const std::string& text) {
    headerGo->SetActive(!text.empty());
    nameLabel->SetText(text);
}

void ShopSpecialOfferItem::ShowDescription() {
    // The offer's own text wins over the one about the epic box. With neither, the label is
    // hidden.
    const bool hasText = !offer.descriptions.IsEmpty(), hasEpicBox = HasEpicBox(offer);
    descriptionLabel->object->SetActive(hasText || hasEpicBox);
    if (hasText) return descriptionLabel->SetText(Localization::Get(offer.descriptions));
    descriptionLabel->SetText(Localization::Get("epic_blueprint_guaranteed"));
}

void ShopSpecialOfferItem::ShowPrice() {
    // Owned goes before free, and free before the price. An old price appears only beside a price
    // still to be paid: 80 with an old price of 100 shows both, 0 with 100 shows just "free".
    const bool isOwned = IsAllOwned(offer), isFree = offer.price < 1;
    claimedGo->SetActive(isOwned);
    price->SetStyle(isOwned ? "link" : "button");
    oldPriceLabel->object->SetActive(!isOwned && !isFree && offer.oldPrice >= 1);
    oldPriceLabel->SetText(GetPriceText(offer.oldPrice, offer.GetCurrency()));
    priceLabel->SetText(
        isOwned  ? "<sprite name=\"check\"> " + Localization::Get("owned")
        : isFree ? Localization::Get("free")
                 : GetPriceText(offer.price, offer.GetCurrency()));
}

// --- Buying it

void ShopSpecialOfferItem::OnClickBuy() {
    if (IsAllOwned(offer)) return ShowToast("item_already_owned");
    if (!CheckOffered(offer)) return;
    const std::string warning = GetWarning(offer);
    if (warning.empty()) return ConfirmPrice(offer);
    // Copies the offer instead of capturing the card, which may show something else by the time of
    // the answer.
    Ask(warning, [offer = offer] { ConfirmPrice(offer); });
}

void ShopSpecialOfferItem::OnClickInfo() {
    // Opens the first reward that has details, using the same test that decides whether the button
    // is visible.
    const auto reward = std::ranges::find_if(offer.rewards, HasRewardInfo);
    if (reward != offer.rewards.end()) OpenRewardInfo(*reward);
}

}
