// Events, and the four that hide something in races for their shop.
#include <algorithm>
#include <cmath>

#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Levels.h"
#include "src/server/match/Matches.h"
#include "src/server/match/RaceMatch.h"
#include "src/server/match/TeamSurvivalMatch.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

namespace {

Json Done() { return Json::Record(); }

const StoredEvent& GetStoredEvent(Call& call) {
    const StoredEvent* event = call.store.Find<StoredEvent>(call.Text("eventId"));
    if (!event) throw Refusal("EVENT_NOT_FOUND");
    return *event;
}

Json GetEvent(Call& call) {
    return Json::Record({{"event", ToJson(ToSentEvent(call.server, GetStoredEvent(call)))}});
}

Json GetPastEvents(Call& call) {
    const std::string appVersion = call.Text("appVersion");
    const DateTime end = std::min(call.Get<DateTime>("endDate").ToUtc(), call.now);
    std::vector<StoredEvent> events;
    const ListQuery query{.descending = true, .after = std::pair(ListValue(Moment(end)), std::string())};
    for (const std::string& id : call.store.List("events", query)) {
        const StoredEvent& event = call.store.Get<StoredEvent>(id);
        const auto* cup = dynamic_cast<const CupEvent*>(event.get());
        if (cup && IsOlderVersion(appVersion, cup->requiredAppVersion)) continue;
        // The next page starts before the last date: what shares it comes along.
        if (int(events.size()) >= Constants::PAST_EVENTS_LOAD_MORE_COUNT &&
            events.back()->endDate != event->endDate)
            break;
        events.push_back(event);
    }
    return Json::Record({{"events", ToJson(events)}});
}

// One of the four: its record in the inventory, and what is found in races.
template <class UserEvent>
struct Collecting;
template <>
struct Collecting<UserPirateEvent> {
    static constexpr EventType TYPE = EventType::PIRATE;
    static constexpr auto RECORD = &UserInventory::pirateEvent;
    static constexpr auto ITEMS = &UserPirateEvent::keys;
    static constexpr const char* TOO_FEW = "NOT_ENOUGH_PIRATE_KEYS";
};
template <>
struct Collecting<UserHalloweenEvent> {
    static constexpr EventType TYPE = EventType::HALLOWEEN;
    static constexpr auto RECORD = &UserInventory::halloweenEvent;
    static constexpr auto ITEMS = &UserHalloweenEvent::pumpkins;
    static constexpr const char* TOO_FEW = "NOT_ENOUGH_HALLOWEEN_PUMPKINS";
};
template <>
struct Collecting<UserChristmasEvent> {
    static constexpr EventType TYPE = EventType::CHRISTMAS;
    static constexpr auto RECORD = &UserInventory::christmasEvent;
    static constexpr auto ITEMS = &UserChristmasEvent::candyCanes;
    static constexpr const char* TOO_FEW = "NOT_ENOUGH_CHRISTMAS_CANDY_CANES";
};
template <>
struct Collecting<UserEasterEvent> {
    static constexpr EventType TYPE = EventType::EASTER;
    static constexpr auto RECORD = &UserInventory::easterEvent;
    static constexpr auto ITEMS = &UserEasterEvent::eggs;
    static constexpr const char* TOO_FEW = "NOT_ENOUGH_EGGS";
};

UserEventShop OpenShop(const Json& numbers) {
    UserEventShop shop;
    for (const EventShopOffer& offer : FromJson<EventShop>(numbers["shop"]).offers) {
        shop.offers.push_back({.reward = {MakeId(), offer.claimableRewardType, offer.subType, offer.amount},
                               .price = offer.price,
                               .oldPrice = offer.oldPrice,
                               .currency = offer.currency,
                               .maxClaimCount = offer.maxClaimCount});
    }
    return shop;
}

template <class UserEvent>
Json InitializeEvent(Call& call) {
    using Kind = Collecting<UserEvent>;
    const StoredEvent& event = GetStoredEvent(call);
    if (event->type != Kind::TYPE) throw Refusal("EVENT_NOT_FOUND");
    if (!event->IsActive(call.now)) throw Refusal("EVENT_INACTIVE");
    std::optional<UserEvent>& own = call.EditInventory().*Kind::RECORD;
    if (!own || own->id != event->id) {
        const Json& numbers = call.server.numbers["events"][EnumName(Kind::TYPE)];
        own.emplace();
        own->id = event->id;
        own->shop = OpenShop(numbers);
        if constexpr (requires { own->foundBiscuits; })
            own->foundBiscuits.resize(numbers["biscuits"].ToInt32());
    }
    return Json::Record({{"event", ToJson(*own)}});
}

// The own record of the event that runs.
template <class UserEvent>
UserEvent& EditOwnEvent(Call& call) {
    using Kind = Collecting<UserEvent>;
    std::optional<UserEvent>& own = call.EditInventory().*Kind::RECORD;
    if (!own) throw Refusal("EVENT_NOT_FOUND");
    const StoredEvent event = FindActive(call.server, Kind::TYPE);
    if (!event || event->id != own->id) throw Refusal("EVENT_INACTIVE");
    return *own;
}

// The newest race of the player, if his client has placed the event's item in it.
const Match& FindRaceWithItem(Call& call, EventType type) {
    const Match* match = GetMatches(call.server).FindNewest(call.userId);
    const auto* race = dynamic_cast<const RaceMatch*>(match);
    const bool isMain =
        race && race->queueType == QueueType::MAIN && race->GetRace().creationDate.ToTimestamp() % 2 == 0;
    const bool isEventRace = type == EventType::CHRISTMAS && match && match->queueType != QueueType::NONE &&
                             dynamic_cast<const TeamSurvivalMatch*>(match);
    if (!isMain && !isEventRace) throw Refusal("EVENT_INACTIVE");
    return *match;
}

// Clients repeat this until they know that it has come: each race counts once.
template <class UserEvent>
Json PickUp(Call& call) {
    using Kind = Collecting<UserEvent>;
    UserEvent& own = EditOwnEvent<UserEvent>(call);
    const std::string raceId = FindRaceWithItem(call, Kind::TYPE).id;
    std::string& last = EditLedger(call.store, call.userId).pickedUp[EnumName(Kind::TYPE)];
    if (last != raceId) ++(own.*Kind::ITEMS);
    last = raceId;
    return Done();
}

Json AddBiscuit(Call& call) {
    UserChristmasEvent& own = EditOwnEvent<UserChristmasEvent>(call);
    const int index = call.Get<int>("index");
    Require(index >= 0 && index < int(own.foundBiscuits.size()));
    const Match& match = FindRaceWithItem(call, EventType::CHRISTMAS);
    const auto [levelId, levelVersion] = match.GetLevel();
    if (!HasTrigger(call.server, levelId, levelVersion, "itemSpawn_" + std::to_string(index))) {
        throw Refusal(EventChristmasServiceResult::EVENT_INACTIVE);
    }
    std::string& race = EditLedger(call.store, call.userId).biscuits[own.id + "." + std::to_string(index)];
    if (own.foundBiscuits[index] && race != match.id)
        throw Refusal(EventChristmasServiceResult::ITEM_ALREADY_FOUND);
    if (!own.foundBiscuits[index]) ++own.biscuits;
    own.foundBiscuits[index] = true;
    race = match.id;
    return Done();
}

template <class UserEvent>
Json BuyOffer(Call& call) {
    using Kind = Collecting<UserEvent>;
    UserInventory& inventory = call.EditInventory();
    UserEvent& own = EditOwnEvent<UserEvent>(call);
    const int index = call.Get<int>("index");
    const std::string chosen = call.Text("chosenMaterialId");
    Require(index >= 0 && index < int(own.shop.offers.size()));
    UserEventShopOffer& offer = own.shop.offers[index];
    ClaimableReward reward = offer.reward;
    const bool isChoosable = reward.type == ClaimableRewardType::CHOOSABLE_MATERIAL;
    Require(!isChoosable || !chosen.empty());
    if (offer.claimCount >= offer.maxClaimCount || reward.IsOwned(inventory))
        throw Refusal("OFFER_ALREADY_CLAIMED");
    if (isChoosable && !inventory.materials.Has(chosen)) throw Refusal("CHOSEN_MATERIAL_LOCKED");
    auto spend = [&](int& purse, const char* tooLittle) {
        if (purse < offer.price) throw Refusal(tooLittle);
        purse -= offer.price;
    };
    if (offer.currency == VirtualCurrency::COINS) {
        spend(inventory.coins, "NOT_ENOUGH_COINS");
    } else if (offer.currency == VirtualCurrency::DIAMONDS) {
        spend(inventory.diamonds, "NOT_ENOUGH_DIAMONDS");
    } else if (offer.currency == VirtualCurrency::CHRISTMAS_BISCUITS) {
        if constexpr (requires { own.biscuits; }) spend(own.biscuits, "NOT_ENOUGH_CHRISTMAS_BISCUITS");
    } else {
        spend(own.*Kind::ITEMS, Kind::TOO_FEW);
    }
    ++offer.claimCount;
    return Json::Record({{"reward", ToJson(Give(call.server, inventory, reward, chosen))}});
}

template <class UserEvent>
void AddCollection(Routes& routes, const std::string& service, const char* pickUp) {
    routes.Add(service + "/initializeEvent", InitializeEvent<UserEvent>);
    routes.Add(service + "/" + pickUp, PickUp<UserEvent>);
    routes.Add(service + "/buyOffer", BuyOffer<UserEvent>, {.keepsAnswer = true});
}

}

void AddEventCalls(Routes& routes) {
    routes.Add("event/getEvent", GetEvent);
    routes.Add("event/getPastEvents", GetPastEvents);
    AddCollection<UserChristmasEvent>(routes, "eventChristmas", "addCandyCane");
    routes.Add("eventChristmas/addBiscuit", AddBiscuit);
    AddCollection<UserEasterEvent>(routes, "EventEaster", "addEgg");
    AddCollection<UserHalloweenEvent>(routes, "eventHalloween", "addPumpkin");
    AddCollection<UserPirateEvent>(routes, "eventPirate", "addKey");
}

}
