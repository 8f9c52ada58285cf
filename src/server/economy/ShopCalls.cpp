// What players buy. The price goes first, then what they get is booked.
#include "engine/data/JsonBinding.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/economy/BoxContents.h"

namespace Brastel {

namespace {

using enum ShopServiceResult;

Json Answer(const Reward& reward) { return Json::Record({{"reward", ToJson(reward)}}); }

void Spend(int& purse, int price, ShopServiceResult tooLittle) {
    if (purse < price) throw Refusal(tooLittle);
    purse -= price;
}

Json BuyOffer(Call& call) {
    const std::string offerId = call.Text("offerId");
    const Json::Elements& all = call.server.numbers["shop"]["specialOffers"].GetElements();
    if (std::ranges::none_of(all, [&](const Json& offer) { return offer["id"].ToText() == offerId; })) {
        throw Refusal(OFFER_NOT_FOUND);
    }
    UserInventory& inventory = call.EditInventory();
    if (Contains(inventory.purchasedOffers, offerId) || Contains(inventory.receivedOffers, offerId)) {
        throw Refusal(OFFER_ALREADY_CLAIMED);
    }
    const std::vector<Offer> offers = GetSpecialOffers(call.server, call.GetUser(), inventory);
    const Offer* offer = FindBy(offers, &Offer::id, offerId);
    if (!offer) throw Refusal(OFFER_INACTIVE);
    if (offer->priceInDiamonds) {
        Spend(inventory.diamonds, offer->price, NOT_ENOUGH_DIAMONDS);
    } else {
        Spend(inventory.coins, offer->price, NOT_ENOUGH_COINS);
    }
    inventory.purchasedOffers.push_back(offerId);
    std::vector<Reward> rewards;
    for (const ClaimableReward& reward : offer->rewards)
        rewards.push_back(Give(call.server, inventory, reward));
    return Json::Record({{"rewards", ToJson(rewards)}});
}

// Nobody buys what he hasn't seen: the list may have been renewed meanwhile.
template <class Offer>
Offer& FindListed(Call& call, std::vector<Offer>& offers, DateTime refreshDate) {
    if (call.Get<DateTime>("refreshDate").ToUtc().ToTimestamp() != refreshDate.ToTimestamp())
        throw Refusal(OFFER_INACTIVE);
    const int index = call.Get<int>("index");
    if (index < 0 || index >= int(offers.size())) throw Refusal(OFFER_NOT_FOUND);
    if (offers[index].claimed) throw Refusal(OFFER_ALREADY_CLAIMED);
    return offers[index];
}

Json BuyDailyOffer(Call& call) {
    UserInventory& inventory = call.EditInventory();
    ShopDailyOffer& offer = FindListed(call, inventory.dailyOffers, inventory.nextDailyOfferRefreshDate);
    if (offer.reward.type == ClaimableRewardType::BLUEPRINT_FROM_RARITY &&
        !CanFindBlueprint(FromJson<Rarity>(Json(offer.reward.subType)), inventory)) {
        throw Refusal(OFFER_INACTIVE);
    }
    if (offer.reward.type == ClaimableRewardType::MATERIAL) {
        Spend(inventory.coins, offer.price, NOT_ENOUGH_COINS);
    } else {
        Spend(inventory.diamonds, offer.price, NOT_ENOUGH_DIAMONDS);
    }
    offer.claimed = true;
    return Answer(Give(call.server, inventory, offer.reward));
}

Json BuySkinOffer(Call& call) {
    UserInventory& inventory = call.EditInventory();
    ShopSkinOffer& offer = FindListed(call, inventory.skinOffers, inventory.nextSkinOfferRefreshDate);
    if (offer.reward.IsOwned(inventory)) throw Refusal(OFFER_ALREADY_CLAIMED);
    Spend(inventory.diamonds, offer.price, NOT_ENOUGH_DIAMONDS);
    offer.claimed = true;
    return Answer(Give(call.server, inventory, offer.reward));
}

Json BuySkin(Call& call, bool Skin::*isSold, int UserInventory::*purse,
             const Constants::ByRarity<int>& prices, ShopServiceResult tooLittle) {
    const Skin* skin = GetCatalogues().FindSkin(call.Text("skin"));
    if (!skin || !(skin->*isSold) || IsOlderVersion(call.GetUser().appVersion, skin->requiredAppVersion)) {
        throw Refusal(OFFER_NOT_FOUND);
    }
    UserInventory& inventory = call.EditInventory();
    if (Contains(inventory.skins, skin->id)) throw Refusal(OFFER_ALREADY_CLAIMED);
    Spend(inventory.*purse, prices[skin->rarity], tooLittle);
    return Answer(
        Give(call.server, inventory, {.type = ClaimableRewardType::SKIN, .subType = skin->id, .amount = 1}));
}

Json BuyPlatinumSkin(Call& call) {
    return BuySkin(call, &Skin::platinumShopEnabled, &UserInventory::platinumTrophies,
                   Constants::SHOP_SKIN_PLATINUM_PRICES, NOT_ENOUGH_PLATINUM_TROPHIES);
}

Json BuyStarSkin(Call& call) {
    return BuySkin(call, &Skin::starShopEnabled, &UserInventory::stars, Constants::SHOP_SKIN_STAR_PRICES,
                   NOT_ENOUGH_STARS);
}

int GetIndex(const Call& call, size_t count) {
    const int index = call.Get<int>("index");
    Require(index >= 0 && index < int(count));
    return index;
}

Json BuyBox(Call& call) {
    const int index = GetIndex(call, Constants::SHOP_BOX_PRICES.size());
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_BOX_PRICES[index], NOT_ENOUGH_DIAMONDS);
    return Answer(Give(call.server, inventory, {.type = ClaimableRewardType(index), .amount = 1}));
}

Json BuyTokenDoublers(Call& call) {
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_TOKEN_DOUBLER_PRICE, NOT_ENOUGH_DIAMONDS);
    return Answer(
        Give(call.server, inventory,
             {.type = ClaimableRewardType::TOKEN_DOUBLERS, .amount = Constants::SHOP_TOKEN_DOUBLER_AMOUNT}));
}

Json BuyCoins(Call& call) {
    const int index = GetIndex(call, Constants::SHOP_COIN_PRICES.size());
    UserInventory& inventory = call.EditInventory();
    Spend(inventory.diamonds, Constants::SHOP_COIN_PRICES[index], NOT_ENOUGH_DIAMONDS);
    return Answer(Give(call.server, inventory,
                       {.type = ClaimableRewardType::COINS, .amount = Constants::SHOP_COIN_AMOUNTS[index]}));
}

Json ForceOfferRefresh(Call& call) {
    UserInventory& inventory = call.EditInventory();
    inventory.nextDailyOfferRefreshDate = inventory.nextSkinOfferRefreshDate = call.now;
    return Json::Record();
}

Json ForceAdOffer(Call& call) {
    call.EditInventory().adOffer = MakeAdOffer(call.server);
    return Json::Record();
}

Json TrackAdRevenue(Call&) { return Json::Record(); }  // nobody advertises here

}

void AddShopCalls(Routes& routes) {
    auto add = [&](const char* name, Json (*function)(Call&), Right right = Right::NONE) {
        routes.Add("shop/" + std::string(name), function, {.right = right, .keepsAnswer = true});
    };
    add("buyOffer", BuyOffer);
    add("buyDailyOffer", BuyDailyOffer);
    add("buySkinOffer", BuySkinOffer);
    add("buyPlatinumSkin", BuyPlatinumSkin);
    add("buyStarSkin", BuyStarSkin);
    add("buyBox", BuyBox);
    add("buyTokenDoublers", BuyTokenDoublers);
    add("buyCoins", BuyCoins);
    add("forceOfferRefresh", ForceOfferRefresh, Right::ADMIN);
    add("forceAdOffer", ForceAdOffer, Right::ADMIN);
    add("trackAdRevenue", TrackAdRevenue);
}

}
