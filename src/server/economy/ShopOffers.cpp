/*
 * Draws the shop lists that are kept in a player's inventory, works out which special offers run
 * for them, and takes prices. RenewShopLists goes by the two refresh dates in the inventory and
 * redraws what is due from the server's numbers, leaving out what the player owns. Special offers
 * are not stored: GetSpecialOffers works them out at each call from the day the account was made,
 * and only what was bought or received is remembered.
 */
#include "src/server/economy/ShopOffers.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/JsonBinding.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/economy/BoxBlueprints.h"
#include "src/shared/records/economy/DailyLimit.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

namespace {

// Whether there is something left in it for them.
bool IsWanted(const ClaimableReward& reward, const UserInventory& inventory) {
    // A rarity isn't a thing that can be owned: such a reward is wanted as long as boxes still
    // hold a blueprint of it for the player.
    if (reward.type != ClaimableRewardType::BLUEPRINT_FROM_RARITY) return !reward.IsOwned(inventory);
    return !GetBlueprintsInBoxes(inventory, reward.subType).empty();
}

// Older games have no picture of what came later.
bool IsKnownTo(const std::string& appVersion, const ClaimableReward& reward) {
    // Only an entry with this id that asks for a newer version makes the reward unknown; an id
    // that is in no list counts as known.
    const Catalogues& all = GetCatalogues();
    const auto isKnown = [&](const auto& list) {
        return std::ranges::none_of(list, [&](const auto& each) {
            return each.id == reward.subType && IsOlderVersion(appVersion, each.requiredAppVersion);
        });
    };
    switch (reward.type) {
        case ClaimableRewardType::SKIN:
            return isKnown(all.skins);
        case ClaimableRewardType::GLIDER_SKIN:
            return isKnown(all.gliderSkins);
        case ClaimableRewardType::HOOK_SKIN:
            return isKnown(all.hookSkins);
        case ClaimableRewardType::PLAYER_ICON:
            return isKnown(all.playerIcons);
        default:
            return true;
    }
}

// A slot gives one offer, or none if nothing in it is wanted. The list can thus be shorter than
// the slots, and an index into it is not the number of a slot.
void DrawDailyOffers(const Json& rules, UserInventory& inventory) {
    inventory.dailyOffers.clear();
    for (const Json& slot : rules["slots"].GetElements()) {
        Json wanted = Json::List();
        double chances = 0;
        for (const Json& line : slot.GetElements()) {
            if (!IsWanted(FromJson<ClaimableReward>(line["reward"]), inventory)) continue;
            chances += line["chance"].ToDouble();
            wanted.Add(line);
        }
        if (wanted.GetElements().empty()) continue;
        // Draw needs chances that make 1, so those left are scaled up. With 0.5, 0.3 and 0.2, of
        // which the first is owned, the sum is 0.5 and the others become 0.6 and 0.4.
        for (Json& line : wanted.GetElements()) line.Set("chance", line["chance"].ToDouble() / chances);
        const Json& drawn = Draw(wanted);
        inventory.dailyOffers.push_back({ReadReward(drawn["reward"]), drawn["price"].ToInt32()});
    }
}

// The prices are grouped by type, then by id. Skins and other things are gathered apart, as each
// group has its own number of places.
void DrawSkinOffers(const Json& rules, const std::string& appVersion, UserInventory& inventory) {
    std::vector<ShopSkinOffer> skins, others;
    for (const Json::Member& kind : rules["prices"].GetMembers()) {
        const auto type = FromJson<ClaimableRewardType>(Json(kind.name));
        for (const Json::Member& thing : kind.value.GetMembers()) {
            ClaimableReward reward{Random::Guid(), type, thing.name, 1};
            if (reward.IsOwned(inventory) || !IsKnownTo(appVersion, reward)) continue;
            (type == ClaimableRewardType::SKIN ? skins : others)
                .push_back({std::move(reward), thing.value.ToInt32()});
        }
    }
    // Shuffles before it cuts, so that each has the same chance. With fewer left than places all
    // are taken: 3 for 4 places give 3.
    auto take = [&](std::vector<ShopSkinOffer> offers, int count) {
        offers = Random::Shuffled(std::move(offers));
        offers.resize(std::min(offers.size(), size_t(count)));
        inventory.skinOffers.insert(inventory.skinOffers.end(), offers.begin(), offers.end());
    };
    inventory.skinOffers.clear();
    take(std::move(skins), rules["skins"].ToInt32());
    take(std::move(others), rules["others"].ToInt32());
}

}

// Each list has its own date and its own hours. IsDue gets the date by reference, as nothing here
// moves it on. Both lists are handled before the results are joined, so that one being due doesn't
// keep the other from being drawn.
bool RenewShopLists(Server& server, const std::string& appVersion, UserInventory& inventory) {
    const DateTime now = server.clock.Now();
    const Json& shop = server.numbers["shop"];
    auto isDue = [&](DateTime& date, const Json& rules) {
        return IsDue(date, TimeSpan::FromHours(rules["refreshHours"].ToInt32()), now, server.clock.Given());
    };
    const bool hasDaily = isDue(inventory.nextDailyOfferRefreshDate, shop["dailyOffers"]);
    if (hasDaily) DrawDailyOffers(shop["dailyOffers"], inventory);
    const bool hasSkins = isDue(inventory.nextSkinOfferRefreshDate, shop["skinOffers"]);
    if (hasSkins) DrawSkinOffers(shop["skinOffers"], appVersion, inventory);
    return hasDaily || hasSkins;
}

std::vector<Offer> GetSpecialOffers(const Server& server, const User& user, const UserInventory& inventory) {
    std::vector<Offer> offers;
    for (const Json& entry : server.numbers["shop"]["specialOffers"].GetElements()) {
        auto offer = FromJson<Offer>(entry);
        // With shownAfterDays 2 and days 3, an account made on the 1st at 10:00 sees the offer
        // from the 3rd at 10:00 until just before 10:00 on the 6th.
        offer.startDate = user.creationDate + TimeSpan::FromDays(entry["shownAfterDays"].ToInt32());
        offer.endDate = offer.startDate + TimeSpan::FromDays(entry["days"].ToInt32());
        const bool isHis =
            Contains(inventory.purchasedOffers, offer.id) || Contains(inventory.receivedOffers, offer.id);
        const DateTime now = server.clock.Now();
        if (isHis || now < offer.startDate || now >= offer.endDate) continue;
        offers.push_back(std::move(offer));
    }
    return offers;
}

// Only makes the offer; the caller has to put it into an inventory.
AdOffer MakeAdOffer(const Server& server) {
    const Json& rules = server.numbers["ads"]["offer"];
    return {
        .reward = ReadReward(Draw(rules["chances"])["reward"]),
        .endDate = server.clock.Now() + TimeSpan::FromMinutes(rules["minutes"].ToInt32())};
}

void Spend(UserInventory& inventory, int price, VirtualCurrency currency) {
    int* purse = FindPurse(inventory, currency);
    // A currency without a purse is accepted only for what costs nothing.
    Require(purse || price < 1);
    if (!purse) return;
    // The client's code for eggs is NOT_ENOUGH_EGGS, which the name of the currency would not
    // give.
    const bool isEggs = currency == VirtualCurrency::EASTER_EGGS;
    Spend(*purse, price, "NOT_ENOUGH_" + std::string(isEggs ? "EGGS" : EnumName(currency)));
}

}
