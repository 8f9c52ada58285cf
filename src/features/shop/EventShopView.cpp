/*
 * Runs the shops of the four events with one view. UpdateUI makes a row for each offer of the
 * player's own shop, and an EventShopOfferItem shows it and takes the click. A purchase goes from
 * there through the choice of a material, if the reward needs one, to Confirm, Buy and Send. Once
 * the server has answered, Send changes the local inventory to match and refreshes the open shop.
 * Meanwhile FollowTime counts down and closes the dialog with its event.
 */
#include "src/features/shop/EventShopView.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/EventChristmasService.h"
#include "src/client/backend/calls/EventEasterService.h"
#include "src/client/backend/calls/EventHalloweenService.h"
#include "src/client/backend/calls/EventPirateService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(EventShopOfferItem)
REGISTER_COMPONENT(EventShopView)
REGISTER_COMPONENT(PirateShopUI)
REGISTER_COMPONENT(HalloweenShopUI)
REGISTER_COMPONENT(ChristmasShopUI)
REGISTER_COMPONENT(EasterShopUI)

namespace {

// What the races of an event hide. Christmas has two things.
std::vector<VirtualCurrency> CurrenciesOf(EventType type) {
    using enum VirtualCurrency;
    // The order matters: UpdateUI puts the first on currencyLabel and the second on
    // secondCurrencyLabel.
    switch (type) {
        case EventType::PIRATE:
            return {PIRATE_KEYS};
        case EventType::HALLOWEEN:
            return {HALLOWEEN_PUMPKINS};
        case EventType::CHRISTMAS:
            return {CHRISTMAS_CANDY_CANES, CHRISTMAS_BISCUITS};
        case EventType::EASTER:
            return {EASTER_EGGS};
        default:
            return {};
    }
}

// The player's own, or null before they have taken part in the event.
UserEventShop* FindShop(EventType type) {
    UserInventory& inventory = *Session().UserInventory;
    // Points into the inventory itself and not at a copy, so that Send can raise a claim count
    // through it. Generic, because each event has a type of its own.
    const auto of = [](auto& event) { return event ? &event->shop : nullptr; };
    switch (type) {
        case EventType::PIRATE:
            return of(inventory.pirateEvent);
        case EventType::HALLOWEEN:
            return of(inventory.halloweenEvent);
        case EventType::CHRISTMAS:
            return of(inventory.christmasEvent);
        case EventType::EASTER:
            return of(inventory.easterEvent);
        default:
            return nullptr;
    }
}

template <class Dialog>
void Refresh() {
    // Only looks for a dialog that exists and doesn't make one. A closed shop needs nothing, as
    // opening it updates it anyway.
    if (BaseUI* open = Dialogs::FindMade(Dialog::VIEW); open && open->IsOpen())
        static_cast<Dialog*>(open)->View().UpdateUI();
}

// Dialog names the shop to refresh. The first callback sends the same purchase again, the second
// books what the server has granted. The purchase is copied into both, since the answer comes
// after this has returned; call is held by reference and so must outlast it, which the services'
// BuyOffer does.
template <class Dialog, class Call>
void Send(
    const Call& call, const char* analyticsEvent, const EventShopOfferItemData& bought,
    const std::string& chosenMaterialId) {
    call(
        bought.index, chosenMaterialId,
        WhenAnswered(
            [=, &call] { Send<Dialog>(call, analyticsEvent, bought, chosenMaterialId); },
            [=](std::shared_ptr<Reward> reward) {
                // Nothing is taken from the purse before the server has answered.
                Spend(bought.offer.price, bought.offer.currency);
                // Looked up again and checked, because the inventory may have changed while the
                // answer was on its way.
                if (UserEventShop* shop = FindShop(bought.eventType);
                    shop && bought.index < int(shop->offers.size()))
                    ++shop->offers[size_t(bought.index)].claimCount;
                RevealReward(reward);
                // Comes after the purse and the count have changed, or the tiles would show the
                // old ones.
                Refresh<Dialog>();
                Analytics::LogEvent(
                    analyticsEvent, {{"claimable_reward_type", bought.offer.reward.type},
                                     {"sub_type", bought.offer.reward.subType}});
            }));
}

void Buy(const EventShopOfferItemData& bought, const std::string& chosenMaterialId) {
    // The player may have thought about it for longer than the event lasts. The shop is about to say so.
    if (bought.endDate < ServerTime::Now()) return;
    // Each event has its own service, dialog and analytics event; they have to stay together in a
    // case.
    switch (bought.eventType) {
        case EventType::PIRATE:
            return Send<PirateShopUI>(
                EventPirateService::BuyOffer, Analytics::EVENT_BUY_PIRATE_EVENT_OFFER, bought,
                chosenMaterialId);
        case EventType::HALLOWEEN:
            return Send<HalloweenShopUI>(
                EventHalloweenService::BuyOffer, Analytics::EVENT_BUY_HALLOWEEN_EVENT_OFFER, bought,
                chosenMaterialId);
        case EventType::CHRISTMAS:
            return Send<ChristmasShopUI>(
                EventChristmasService::BuyOffer, Analytics::EVENT_BUY_CHRISTMAS_EVENT_OFFER, bought,
                chosenMaterialId);
        case EventType::EASTER:
            return Send<EasterShopUI>(
                EventEasterService::BuyOffer, Analytics::EVENT_BUY_EASTER_EVENT_OFFER, bought,
                chosenMaterialId);
        default:
            break;
    }
}

void Confirm(const EventShopOfferItemData& bought, const std::string& chosenMaterialId) {
    const UserEventShopOffer& offer = bought.offer;
    // What is free, with a price of 0, needs no confirmation.
    if (offer.price < 1) return Buy(bought, chosenMaterialId);
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmRewardPurchase(
        offer.reward, chosenMaterialId, offer.price, offer.currency, [=] { Buy(bought, chosenMaterialId); });
}

}

// --- An offer

void EventShopOfferItem::Initialize(const EventShopOfferItemData& newData) {
    data = newData;
    const UserEventShopOffer& offer = data.offer;
    tile->Show(offer.reward, offer.price, offer.currency, offer.oldPrice);
    tile->ShowCount(offer.claimCount, offer.maxClaimCount);
    // Claimed goes before owned: an offer taken 1 time of 1 says claimed, even if the player now
    // owns its reward.
    if (offer.claimCount >= offer.maxClaimCount) {
        tile->ShowDone(Localization::Get("claimed"));
    } else if (offer.reward.IsOwned(*Session().UserInventory)) {
        tile->ShowDone(Localization::Get("owned"));
    }
}

void EventShopOfferItem::OnClickBuy() {
    const UserEventShopOffer& offer = data.offer;
    const auto refuse = [](const char* key) { ShowToast(key); };
    // The same checks in the same order as in Initialize, so the toast agrees with what the tile
    // says. They are made anew, as the inventory may have changed since.
    if (offer.claimCount >= offer.maxClaimCount) return refuse("offer_already_claimed");
    if (offer.reward.IsOwned(*Session().UserInventory)) return refuse("item_already_owned");
    if (offer.reward.type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Confirm(data, "");
    // Takes a copy, because Initialize may give this item another offer while the player is
    // choosing.
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        offer.reward.amount, [bought = data](const std::string& materialId) { Confirm(bought, materialId); });
}

// --- The shop

void EventShopView::OnCreate() { offerPool.emplace(*offerContainer); }

void EventShopView::Open(std::shared_ptr<GameEvent> newEvent) {
    gameEvent = std::move(newEvent);
    UpdateUI();
    // Ends the countdown of an earlier Open, or two would run side by side and both close the
    // dialog.
    following.Stop();
    following = Run(FollowTime());
}

// It closes with its event, once nothing lies over it.
Routine EventShopView::FollowTime() {
    auto& dialog = *object->GetInParents<BaseUI>();
    // Goes on until the event is past and the dialog has the focus. If a confirmation is open at
    // the end, the label stands at zero until that is closed.
    while (!gameEvent->IsPast(ServerTime::Now()) || !dialog.IsFocused()) {
        // Never below zero, for the time the dialog outlives its event.
        const TimeSpan left = std::max(gameEvent->endDate - ServerTime::Now(), TimeSpan());
        endsInLabel->SetText(Localization::Get(
            "ends_in_x", StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION)));
        co_await RealSeconds(0.5);
    }
    ShowToast("result_event_inactive");
    dialog.Close();
}

void EventShopView::UpdateUI() {
    const std::vector<VirtualCurrency> currencies = CurrenciesOf(gameEvent->type);
    const auto show = [&](Label& label, size_t n) {
        // Null both for a currency the event doesn't have and for a purse that isn't found; either
        // way the label is hidden. The pirate event has one currency, so its second label is away.
        int* purse = n < currencies.size() ? FindPurse(*Session().UserInventory, currencies[n]) : nullptr;
        label.object->SetActive(purse);
        if (purse) label.SetText(GetPriceText(*purse, currencies[n]));
    };
    show(*currencyLabel, 0);
    show(*secondCurrencyLabel, 1);
    hintLabel->SetText(Localization::Get("event_hint_" + LowerCaseName(gameEvent->type)));
    std::vector<EventShopOfferItemData> rows;
    // Before the player has a shop the rows stay empty, and so does the list.
    if (const UserEventShop* shop = FindShop(gameEvent->type)) {
        // The number of rows so far is the offer's place in the shop. Send gives this index to the
        // server and uses it to find the offer again, so no offer may be skipped or moved here.
        for (const UserEventShopOffer& offer : shop->offers)
            rows.push_back({gameEvent->type, gameEvent->endDate, int(rows.size()), offer});
    }
    offerPool->Set(rows);
}

}
