// What players buy. The price goes first, then what they get is booked.
#include "src/shared/records/calls/ShopCalls.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/economy/BoxBlueprints.h"

namespace Brastel {

namespace {

using enum ShopServiceResult;

// Tells three refusals apart: an id that the numbers don't hold, an offer already bought or
// received, and one whose days haven't come or are over. The order matters, as GetSpecialOffers
// leaves out the bought ones as well as the inactive ones: after the second check, an absent id
// can only mean the wrong time.
std::vector<Reward> BuyOffer(Call& call, const std::string& offerId) {
    const Json::Elements& all = call.server.numbers["shop"]["specialOffers"].GetElements();
    if (std::ranges::none_of(all, [&](const Json& offer) { return offer["id"].ToText() == offerId; })) {
        throw Refusal(OFFER_NOT_FOUND);
    }
    UserInventory& inventory = call.EditInventory();
    if (Contains(inventory.purchasedOffers, offerId) || Contains(inventory.receivedOffers, offerId)) {
        throw Refusal(OFFER_ALREADY_CLAIMED);
    }
    // This list is a copy made for the call, and the pointer found below points into it: it has to
    // live until the rewards are given.
    const std::vector<Offer> offers = GetSpecialOffers(call.server, call.GetUser(), inventory);
    const Offer* offer = FindBy(offers, &Offer::id, offerId);
    if (!offer) throw Refusal(OFFER_INACTIVE);
    Spend(inventory, offer->price, offer->GetCurrency());
    // From now on both the check above and GetSpecialOffers turn this id away.
    inventory.purchasedOffers.push_back(offerId);
    std::vector<Reward> rewards;
    for (const ClaimableReward& reward : offer->rewards)
        rewards.push_back(Give(call.server, inventory, reward));
    return rewards;
}

// Nobody buys what they haven't seen: the list may have been renewed meanwhile.
template <class Offer>
Offer& FindListed(std::vector<Offer>& offers, int index, DateTime refreshDate, DateTime seenDate) {
    // The refresh date tells one list from the next: with another date, the same index would mean
    // another offer. The client's date is brought to UTC first, the stored one is compared as it
    // stands.
    if (seenDate.ToUtc().ToTimestamp() != refreshDate.ToTimestamp()) throw Refusal(OFFER_INACTIVE);
    if (index < 0 || index >= int(offers.size())) throw Refusal(OFFER_NOT_FOUND);
    if (offers[index].claimed) throw Refusal(OFFER_ALREADY_CLAIMED);
    return offers[index];
}

Reward BuyDailyOffer(Call& call, int index, DateTime seenDate) {
    UserInventory& inventory = call.EditInventory();
    ShopDailyOffer& offer =
        FindListed(inventory.dailyOffers, index, inventory.nextDailyOfferRefreshDate, seenDate);
    const bool isBlueprint = offer.reward.type == ClaimableRewardType::BLUEPRINT_FROM_RARITY;
    // The offer names only a rarity, held in subType. The player may have got the last blueprint
    // of it since the list was drawn, so this is asked before the price is taken.
    if (isBlueprint && GetBlueprintsInBoxes(inventory, offer.reward.subType).empty())
        throw Refusal(OFFER_INACTIVE);
    Spend(inventory, offer.price, offer.GetCurrency());
    // The offer is a reference into the inventory, so the mark stays there until the list is drawn
    // again.
    offer.claimed = true;
    return Give(call.server, inventory, offer.reward);
}

Reward BuySkinOffer(Call& call, int index, DateTime seenDate) {
    UserInventory& inventory = call.EditInventory();
    ShopSkinOffer& offer =
        FindListed(inventory.skinOffers, index, inventory.nextSkinOfferRefreshDate, seenDate);
    // The skin may have come from elsewhere since the list was drawn, such as from BuyStarSkin.
    if (offer.reward.IsOwned(inventory)) throw Refusal(OFFER_ALREADY_CLAIMED);
    Spend(inventory.diamonds, offer.price, NOT_ENOUGH_DIAMONDS);
    offer.claimed = true;
    return Give(call.server, inventory, offer.reward);
}

// Shared by the platinum and the star shop. The pointers to members choose which flag of the skin
// opens it for sale and which purse pays; the price goes by the skin's rarity. These skins are in
// no drawn list, so there is no date to compare.
Reward BuySkin(
    Call& call, const std::string& skinId, bool Skin::* isSold, int UserInventory::* purse,
    const Constants::ByRarity<int>& prices, ShopServiceResult tooLittle) {
    const Skin* skin = GetCatalogues().FindSkin(skinId);
    if (!skin || !(skin->*isSold) || IsOlderVersion(call.GetUser().appVersion, skin->requiredAppVersion)) {
        throw Refusal(OFFER_NOT_FOUND);
    }
    UserInventory& inventory = call.EditInventory();
    if (Contains(inventory.skins, skin->id)) throw Refusal(OFFER_ALREADY_CLAIMED);
    Spend(inventory.*purse, prices[skin->rarity], tooLittle);
    return Give(
        call.server, inventory, {.type = ClaimableRewardType::SKIN, .subType = skin->id, .amount = 1});
}

Reward BuyPlatinumSkin(Call& call, const std::string& skinId) {
    return BuySkin(
        call, skinId, &Skin::platinumShopEnabled, &UserInventory::platinumTrophies,
        Constants::SHOP_SKIN_PLATINUM_PRICES, NOT_ENOUGH_PLATINUM_TROPHIES);
}

Reward BuyStarSkin(Call& call, const std::string& skinId) {
    return BuySkin(
        call, skinId, &Skin::starShopEnabled, &UserInventory::stars, Constants::SHOP_SKIN_STAR_PRICES,
        NOT_ENOUGH_STARS);
}

// The index has two meanings: the place in the price list and the value of the reward type. The
// box types must therefore come first in ClaimableRewardType, in the order of the prices: index 1
// pays the second price and gives the type with the value 1.
Reward BuyBox(Call& call, int index) {
    Require(index >= 0 && index < int(Constants::SHOP_BOX_PRICES.size()));
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_BOX_PRICES[index], NOT_ENOUGH_DIAMONDS);
    return Give(call.server, inventory, {.type = ClaimableRewardType(index), .amount = 1});
}

Reward BuyTokenDoublers(Call& call) {
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_TOKEN_DOUBLER_PRICE, NOT_ENOUGH_DIAMONDS);
    return Give(
        call.server, inventory,
        {.type = ClaimableRewardType::TOKEN_DOUBLERS, .amount = Constants::SHOP_TOKEN_DOUBLER_AMOUNT});
}

// Prices and amounts share the index, so a new price needs an amount at the same place.
Reward BuyCoins(Call& call, int index) {
    Require(index >= 0 && index < int(Constants::SHOP_COIN_PRICES.size()));
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_COIN_PRICES[index], NOT_ENOUGH_DIAMONDS);
    return Give(
        call.server, inventory,
        {.type = ClaimableRewardType::COINS, .amount = Constants::SHOP_COIN_AMOUNTS[index]});
}

// Draws nothing itself: RenewShopLists goes by these dates. Since they also tell the lists apart,
// a purchase from a list seen before is refused from here on.
void ForceOfferRefresh(Call& call) {
    UserInventory& inventory = call.EditInventory();
    inventory.nextDailyOfferRefreshDate = inventory.nextSkinOfferRefreshDate = call.now;
}

void ForceAdOffer(Call& call) { call.EditInventory().adOffer = MakeAdOffer(call.server); }

void TrackAdRevenue(Call&, const std::string&, double) {}  // nobody advertises here

}

void AddShopCalls(Routes& routes) {
    using Calls = ShopCalls<Served>;
    // Adds a row with the options that the shop's calls share; only the right differs, and without
    // one named the call asks for none.
    auto add = [&](const auto& row, auto function, Right right = Right::NONE) {
        routes.Add(row, function, {.right = right, .keepsAnswer = true});
    };
    add(Calls::BuyOffer, BuyOffer);
    add(Calls::BuyDailyOffer, BuyDailyOffer);
    add(Calls::BuySkinOffer, BuySkinOffer);
    add(Calls::BuyPlatinumSkin, BuyPlatinumSkin);
    add(Calls::BuyStarSkin, BuyStarSkin);
    add(Calls::BuyBox, BuyBox);
    add(Calls::BuyTokenDoublers, BuyTokenDoublers);
    add(Calls::BuyCoins, BuyCoins);
    add(Calls::ForceOfferRefresh, ForceOfferRefresh, Right::ADMIN);
    add(Calls::ForceAdOffer, ForceAdOffer, Right::ADMIN);
    add(Calls::TrackAdRevenue, TrackAdRevenue);
}

}
