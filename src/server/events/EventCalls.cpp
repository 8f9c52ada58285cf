// Events, and the four that hide something in races for their shop.
#include <algorithm>
#include <cmath>

#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Levels.h"
#include "src/server/match/Matches.h"
#include "src/server/match/RaceMatch.h"
#include "src/server/match/TeamSurvivalMatch.h"
#include "src/server/players/PlayerLedger.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/calls/EventCalls.h"
#include "src/shared/records/calls/EventChristmasCalls.h"
#include "src/shared/records/calls/EventEasterCalls.h"
#include "src/shared/records/calls/EventHalloweenCalls.h"
#include "src/shared/records/calls/EventPirateCalls.h"

namespace Brastel {

namespace {

// The reference is to the store's own record, not to a copy.
const StoredEvent& GetStoredEvent(Call& call, const std::string& id) {
    const StoredEvent* event = call.store.Find<StoredEvent>(id);
    if (!event) throw Refusal("EVENT_NOT_FOUND");
    return *event;
}

// Goes through ToSentEvent, as a cup that is still to come must not give away its level.
StoredEvent GetEvent(Call& call, const std::string& id) {
    return ToSentEvent(call.server, GetStoredEvent(call, id));
}

// A date in the future counts as now, so that events still running or to come don't show up among
// the past ones.
std::vector<StoredEvent> GetOlderEvents(Call& call, const std::string& appVersion, DateTime before) {
    return GetPastEvents(call.server, std::min(before.ToUtc(), call.now), appVersion);
}

// One of the four: its record in the inventory, and what is found in races.
template <class UserEvent>
struct Collecting;
// Lets the templates below serve all four events: they take the event's type, its record in the
// inventory and its currency from here at compile time. The general template has no body, so a
// record without its own version doesn't compile.
template <>
struct Collecting<UserPirateEvent> {
    static constexpr EventType TYPE = EventType::PIRATE;
    static constexpr auto RECORD = &UserInventory::pirateEvent;
    static constexpr auto ITEM = VirtualCurrency::PIRATE_KEYS;
};
template <>
struct Collecting<UserHalloweenEvent> {
    static constexpr EventType TYPE = EventType::HALLOWEEN;
    static constexpr auto RECORD = &UserInventory::halloweenEvent;
    static constexpr auto ITEM = VirtualCurrency::HALLOWEEN_PUMPKINS;
};
template <>
struct Collecting<UserChristmasEvent> {
    static constexpr EventType TYPE = EventType::CHRISTMAS;
    static constexpr auto RECORD = &UserInventory::christmasEvent;
    static constexpr auto ITEM = VirtualCurrency::CHRISTMAS_CANDY_CANES;
};
template <>
struct Collecting<UserEasterEvent> {
    static constexpr EventType TYPE = EventType::EASTER;
    static constexpr auto RECORD = &UserInventory::easterEvent;
    static constexpr auto ITEM = VirtualCurrency::EASTER_EGGS;
};

// What an offer costs that names nothing: what is found in races.
template <class UserEvent>
VirtualCurrency PaidWith(VirtualCurrency named) {
    // Asked both when the shop is opened and when something is bought, so an offer that names no
    // currency costs the event's item either way.
    return named == VirtualCurrency::NONE ? Collecting<UserEvent>::ITEM : named;
}

// Copies the offers from the numbers into the player's record, each with an id of its own. A later
// change of the numbers doesn't reach a shop that is already open.
template <class UserEvent>
UserEventShop OpenShop(const Json& numbers) {
    UserEventShop shop;
    for (const EventShopOffer& offer : FromJson<EventShop>(numbers["shop"]).offers) {
        shop.offers.push_back(
            {.reward = {MakeId(), offer.claimableRewardType, offer.subType, offer.amount},
             .price = offer.price,
             .oldPrice = offer.oldPrice,
             .currency = PaidWith<UserEvent>(offer.currency),
             .maxClaimCount = offer.maxClaimCount});
    }
    return shop;
}

template <class UserEvent>
UserEvent InitializeEvent(Call& call, const std::string& id) {
    using Kind = Collecting<UserEvent>;
    const StoredEvent& event = GetStoredEvent(call, id);
    // The id comes from the client and may belong to an event of another kind, which must not end
    // up in this record.
    if (event->type != Kind::TYPE) throw Refusal("EVENT_NOT_FOUND");
    if (!event->IsActive(call.now)) throw Refusal("EVENT_INACTIVE");
    std::optional<UserEvent>& own = call.EditInventory().*Kind::RECORD;
    // Calling again during the same event changes nothing. Another id means a new event: the old
    // record goes, with its shop and all that was counted in it.
    if (!own || own->id != event->id) {
        const Json& numbers = call.server.numbers["events"][EnumName(Kind::TYPE)];
        own.emplace();
        own->id = event->id;
        own->shop = OpenShop<UserEvent>(numbers);
        // Applies only to a record that has this member. The size set here is also the limit that
        // AddBiscuit checks its index against.
        if constexpr (requires { own->foundBiscuits; })
            own->foundBiscuits.resize(numbers["biscuits"].ToInt32());
    }
    return *own;
}

// The own record of the event that runs.
template <class UserEvent>
UserEvent& EditOwnEvent(Call& call) {
    using Kind = Collecting<UserEvent>;
    // A record alone isn't enough, as it stays in the inventory after its event: its id must also
    // be that of the event running now.
    std::optional<UserEvent>& own = call.EditInventory().*Kind::RECORD;
    if (!own) throw Refusal("EVENT_NOT_FOUND");
    const StoredEvent event = FindActive(call.server, Kind::TYPE);
    if (!event || event->id != own->id) throw Refusal("EVENT_INACTIVE");
    return *own;
}

// The newest race of the player, if the client has placed the event's item in it.
const Match& FindRaceWithItem(Call& call, EventType type) {
    Match* match = call.server.matches->FindNewest(call.userId);
    if (!match || !match->IsPlayedBy(*match->FindUser(call.userId))) throw Refusal("EVENT_INACTIVE");
    const auto* race = dynamic_cast<const RaceMatch*>(match);
    // Two kinds of match qualify: a race of the main queue that hides items and, for Christmas
    // only, a team survival match that came from a queue.
    const bool isMain = race && race->queueType == QueueType::MAIN && race->GetRace().HidesItems();
    const bool isEventRace = type == EventType::CHRISTMAS && match->queueType != QueueType::NONE &&
                             dynamic_cast<const TeamSurvivalMatch*>(match);
    if (!isMain && !isEventRace) throw Refusal("EVENT_INACTIVE");
    return *match;
}

// Clients repeat this until they know that it has come: each race counts once, also while the one before
// still runs without the player.
template <class UserEvent>
void PickUp(Call& call) {
    using Kind = Collecting<UserEvent>;
    EditOwnEvent<UserEvent>(call);  // refuses while it doesn't run
    const std::string raceId = FindRaceWithItem(call, Kind::TYPE).id;
    // The ledger keeps, for each kind of event, the race of the last find. A second call from race
    // A finds A here and returns without counting; one from race B counts and replaces it.
    std::string& last = EditLedger(call.store, call.userId).pickedUp[EnumName(Kind::TYPE)];
    if (last == raceId) return;
    // Asked only after the check for a repeat, so a client that calls again for a counted race
    // gets a success and not a refusal.
    if (!call.server.matches->TakeFind(call.userId, EnumName(Kind::TYPE))) throw Refusal("EVENT_INACTIVE");
    ++*FindPurse(call.EditInventory(), Kind::ITEM);
    last = raceId;
}

void AddBiscuit(Call& call, int index) {
    UserChristmasEvent& own = EditOwnEvent<UserChristmasEvent>(call);
    Require(index >= 0 && index < int(own.foundBiscuits.size()));
    const Match& match = FindRaceWithItem(call, EventType::CHRISTMAS);
    const auto [levelId, levelVersion] = match.GetLevel();
    // The index is also part of a trigger's name: biscuit 3 can only be found in a level that has
    // itemSpawn_3, in the version being raced.
    if (!HasTrigger(call.server, levelId, levelVersion, "itemSpawn_" + std::to_string(index))) {
        throw Refusal(EventChristmasServiceResult::EVENT_INACTIVE);
    }
    // Remembers in which match this biscuit was found during this event. The same match may report
    // it again without effect, while another one is told that it was found already. The count
    // therefore goes up only the first time.
    std::string& race = EditLedger(call.store, call.userId).biscuits[own.id + "." + std::to_string(index)];
    if (own.foundBiscuits[index] && race != match.id)
        throw Refusal(EventChristmasServiceResult::ITEM_ALREADY_FOUND);
    if (!own.foundBiscuits[index]) ++own.biscuits;
    own.foundBiscuits[index] = true;
    race = match.id;
}

// Everything that can refuse for the offer's sake comes before Spend, so that no price is taken
// for something that isn't given. The record being edited lies within the same inventory that
// pays.
template <class UserEvent>
Reward BuyOffer(Call& call, int index, const std::string& chosen) {
    UserInventory& inventory = call.EditInventory();
    UserEvent& own = EditOwnEvent<UserEvent>(call);
    Require(index >= 0 && index < int(own.shop.offers.size()));
    UserEventShopOffer& offer = own.shop.offers[index];
    ClaimableReward reward = offer.reward;
    const bool isChoosable = reward.type == ClaimableRewardType::CHOOSABLE_MATERIAL;
    Require(!isChoosable || !chosen.empty());
    // An offer can be bought several times, up to its maxClaimCount: with 3, the purchase that
    // finds a claimCount of 3 is refused. A thing that can be owned is refused as soon as the
    // player has it, whatever the count.
    if (offer.claimCount >= offer.maxClaimCount || reward.IsOwned(inventory))
        throw Refusal("OFFER_ALREADY_CLAIMED");
    // Only a material that the player already has can be chosen.
    if (isChoosable && !inventory.materials.Has(chosen)) throw Refusal("CHOSEN_MATERIAL_LOCKED");
    Spend(inventory, offer.price, PaidWith<UserEvent>(offer.currency));
    ++offer.claimCount;
    return Give(call.server, inventory, reward, chosen);
}

// Adds the three calls that the four events have in common. The row for picking up is passed in,
// as its name differs from event to event. InitializeEvent and PickUp bear being repeated by
// themselves; a purchase doesn't, and keeps its answer.
template <class UserEvent, class Calls, class Row>
void AddCollection(Routes& routes, const Row& pickUp) {
    routes.Add(Calls::InitializeEvent, InitializeEvent<UserEvent>);
    routes.Add(pickUp, PickUp<UserEvent>);
    routes.Add(Calls::BuyOffer, BuyOffer<UserEvent>, {.keepsAnswer = true});
}

}

void AddEventCalls(Routes& routes) {
    using Christmas = EventChristmasCalls<Served>;
    using Easter = EventEasterCalls<Served>;
    using Halloween = EventHalloweenCalls<Served>;
    using Pirate = EventPirateCalls<Served>;
    routes.Add(EventCalls<Served>::GetEvent, GetEvent);
    routes.Add(EventCalls<Served>::GetPastEvents, GetOlderEvents);
    AddCollection<UserChristmasEvent, Christmas>(routes, Christmas::AddCandyCane);
    routes.Add(Christmas::AddBiscuit, AddBiscuit);
    AddCollection<UserEasterEvent, Easter>(routes, Easter::AddEgg);
    AddCollection<UserHalloweenEvent, Halloween>(routes, Halloween::AddPumpkin);
    AddCollection<UserPirateEvent, Pirate>(routes, Pirate::AddKey);
}

}
