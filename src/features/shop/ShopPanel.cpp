/*
 * Fills the shop page from the session and keeps its countdowns going. OnCreate builds the pools,
 * which the redraws then fill, so it has to run before Open. UpdateUI redraws all sections, marks
 * the offers as seen and starts the timer routine anew. That routine rewrites the times once a
 * second and redraws the special offers when their number has changed. A claimed promo code ends
 * in UpdateUI as well.
 */
#include "src/features/shop/ShopPanel.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/features/shop/SkinShopUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(ShopPanel)

namespace {

constexpr float OFFER_HEIGHT = 220;

std::string GetTimeUntil(DateTime date) {
    return StringUtils::GetDurationString(date - ServerTime::Now(), DurationFormat::ABBREVIATION);
}

// Offers with their places: those are what a purchase names. The places that UserInventory leaves empty
// aren't shown.
template <class Offer>
std::vector<std::pair<int, Offer>> Indexed(const std::vector<Offer>& offers) {
    // The place is kept, not counted anew: amounts of 50, 0 and 20 give the places 0 and 2.
    std::vector<std::pair<int, Offer>> indexed;
    for (size_t place = 0; place < offers.size(); ++place) {
        if (offers[place].reward.amount > 0) indexed.emplace_back(int(place), offers[place]);
    }
    return indexed;
}

// A group counts as one, whatever its size: 3 single offers and 2 groups make 5. ShowSpecialOffers
// and UpdateTimers both count this way, so their numbers can be compared.
size_t CountSpecialOffers() {
    return Session().GetAllActiveSingleOffers().size() + Session().GetActiveOfferGroups().size();
}

template <class Pool, class List>
void ShowList(Pool& pool, Object& container, const List& list) {
    // An empty list hides its container but still reaches the pool, so the pool doesn't keep the
    // items of the list before.
    container.SetActive(!list.empty());
    pool->Set(list);
}

}

// Until this has run the optionals are empty, and ShowList and UpdateTimers use them without a
// check.
void ShopPanel::OnCreate() {
    offerPool.emplace(*offerContainer);
    offerGroupPool.emplace(*offerGroupContainer);
    dailyOfferPool.emplace(*dailyOfferContainer);
    skinPool.emplace(*skinContainer);
    otherSkinPool.emplace(*otherSkinContainer);
}

void ShopPanel::Open() {
    Panel::Open();
    promoCodeInputField->SetTextWithoutNotify("");
    UpdateUI();
}

void ShopPanel::UpdateUI() {
    ShowSpecialOffers();
    dailyOfferPool->Set(Indexed(Session().UserInventory->dailyOffers));
    ShowSkinOffers();
    ShowSkinShops();
    shopTokenDoublerItem->UpdateUI();
    promoCodeGo->SetActive(Session().GameSettings->promoCodesEnabled);
    MarkAsSeen();
    // Without this, each redraw would leave one more endless loop running beside the new one.
    timers.Stop();
    timers = Run(UpdateTimers());
}

void ShopPanel::ShowSpecialOffers() {
    // Noted with each redraw, or UpdateTimers would see a difference and redraw every second.
    specialOfferCount = CountSpecialOffers();
    const DataController& data = Session();
    std::vector<Offer> offers = data.GetAllActiveSingleOffers();
    // What ends first comes first. Offers with the same end keep the session's order. It sorts a
    // copy, so the session's own list stays as it is.
    std::ranges::stable_sort(offers, {}, &Offer::endDate);
    ShowList(offerPool, *offerContainer, offers);
    // One alone is as wide as the page.
    const bool isAlone = offers.size() == 1;
    Rectangle::Of(*offerContainer)->SetHeight(isAlone ? OFFER_HEIGHT : -1);
    // Has to come after ShowList, which decides what tiles are active.
    for (Object* tile : offerContainer->Children()) {
        auto* area = tile->IsActive() ? Rectangle::Of(*tile) : nullptr;
        if (!area) continue;
        // Called with false too, so that a tile that once stood alone returns to the row when a
        // second offer joins it.
        area->SetFree(isAlone);
        if (isAlone) area->SetInsets({});
    }
    std::vector<std::vector<Offer>> groups = data.GetActiveOfferGroups();
    // The first offer's end stands for its whole group, so a group must never be empty.
    std::ranges::stable_sort(groups, {}, [](const auto& group) { return group.front().endDate; });
    ShowList(offerGroupPool, *offerGroupContainer, groups);
}

void ShopPanel::ShowSkinOffers() {
    std::vector<IndexedSkinOffer> skins = Indexed(Session().UserInventory->skinOffers), others;
    // Moves the skins to the front and keeps the order within both parts. If places 0 and 2 are
    // skins and 1 isn't, the lists become 0, 2 and 1. Each pair carries its place along, so a
    // purchase still names the right offer.
    const auto firstOther = std::stable_partition(
        skins.begin(), skins.end(),
        [](const IndexedSkinOffer& entry) { return entry.second.reward.type == ClaimableRewardType::SKIN; });
    // Copied before the erase, which removes these entries and makes firstOther invalid.
    others.assign(firstOther, skins.end());
    skins.erase(firstOther, skins.end());
    skinOfferGo->SetActive(!skins.empty() || !others.empty());
    ShowList(skinPool, *skinContainer, skins);
    ShowList(otherSkinPool, *otherSkinContainer, others);
}

void ShopPanel::ShowSkinShops() {
    const UserInventory& inventory = *Session().UserInventory;
    const LocalData& local = LocalData::Instance();
    starShopButton->SetActive(inventory.HasStarShop(local.seenStarSkins));
    starRemainingLabel->SetText(GetOwnedText(inventory.stars, VirtualCurrency::STARS));
    platinumShopButton->SetActive(inventory.HasPlatinumShop(local.seenPlatinumSkins));
    platinumRemainingLabel->SetText(
        GetOwnedText(inventory.platinumTrophies, VirtualCurrency::PLATINUM_TROPHIES));
}

void ShopPanel::MarkAsSeen() {
    for (const char* prefix : {"offers_", "offerGroups_", "dailyOffers", "skinOffers"})
        BadgeController::Instance().ClearAlerts(prefix);
    LocalData& local = LocalData::Instance();
    bool isNew = false;
    for (const Offer& offer : Session().Offers) {
        // Offers of a group are remembered by the group's name, so three of them add one entry,
        // and a later offer in a known group isn't new.
        std::vector<std::string>& seen = offer.group.empty() ? local.seenOffers : local.seenOfferGroups;
        const std::string& id = offer.group.empty() ? offer.id : offer.group;
        if (Contains(seen, id)) continue;
        seen.push_back(id);
        isNew = true;
    }
    // Saved once after the loop, and not at all if a redraw brought nothing new.
    if (isNew) LocalData::Save();
}

// New daily offers come by themselves soon after the time is up. Special ones go.
Routine ShopPanel::UpdateTimers() {
    while (Session().Initialized) {
        // Fetched anew each round, since the inventory may have been replaced during the wait.
        const UserInventory& inventory = *Session().UserInventory;
        dailyOfferRefreshLabel->SetText(GetTimeUntil(inventory.nextDailyOfferRefreshDate));
        skinOfferRefreshLabel->SetText(GetTimeUntil(inventory.nextSkinOfferRefreshDate));
        // Comes before the times are written, so that they go to the items now on show.
        if (CountSpecialOffers() != specialOfferCount) ShowSpecialOffers();
        for (const auto& item : offerPool->GetActiveItems()) item->ShowTime();
        for (const auto& item : offerGroupPool->GetActiveItems()) item->ShowTime();
        co_await RealSeconds(1);
    }
}

// Once a tab that has just opened is laid out.
Routine ShopPanel::ScrollTo(Ref<Object> anchor) {
    co_await NextFrame();
    ScrollViewExtensions::ScrollToTransform(*scrollRect, *anchor, false);
}

void ShopPanel::OnClickStarShop() { Dialogs::Get<StarShopUI>().Open(); }
void ShopPanel::OnClickPlatinumShop() { Dialogs::Get<PlatinumShopUI>().Open(); }

void ShopPanel::OnClickClaimPromoCode() {
    if (!promoCodeInputField->Text().empty()) ClaimPromoCode(promoCodeInputField->Text());
}

// The callback holds its own copy of the code, so a repeat sends the same text even if the field
// has changed since.
void ShopPanel::ClaimPromoCode(const std::string& code) {
    InventoryService::ClaimPromoCode(
        code, WhenAnswered(
                  [=, this] { ClaimPromoCode(code); },
                  [this](std::shared_ptr<Reward> reward) {
                      RevealReward(reward);
                      // Cleared on success alone: a code that was refused stays in the field to be
                      // corrected.
                      promoCodeInputField->SetTextWithoutNotify("");
                      UpdateUI();
                      Analytics::LogEvent(Analytics::EVENT_CLAIM_PROMO_CODE);
                  }));
}

}
