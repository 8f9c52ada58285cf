// What the shops sell: the daily and skin offers of a player, and the shops of the collection events.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

DESCRIBED_ENUM(
    VirtualCurrency, NONE, COINS, DIAMONDS, PLATINUM_TROPHIES, STARS, SCIENCE_POINTS, PIRATE_KEYS,
    HALLOWEEN_PUMPKINS, CHRISTMAS_CANDY_CANES, CHRISTMAS_BISCUITS, EASTER_EGGS)

std::string GetFontIcon(VirtualCurrency currency);              // its sprite in the text font
std::string GetPriceText(int price, VirtualCurrency currency);  // with that sprite
// Where the player keeps it. Null for NONE, and for what belongs to an event without the player.
int* FindPurse(UserInventory& inventory, VirtualCurrency currency);

struct ShopDailyOffer {
    ClaimableReward reward;
    int price = 0;
    bool claimed = false;

    VirtualCurrency GetCurrency() const {
        return reward.type == ClaimableRewardType::MATERIAL ? VirtualCurrency::COINS
                                                            : VirtualCurrency::DIAMONDS;
    }
};
DESCRIBE(ShopDailyOffer, reward, price, claimed)

struct ShopSkinOffer {
    ClaimableReward reward;
    int price = 0;
    bool claimed = false;
};
DESCRIBE(ShopSkinOffer, reward, price, claimed)

struct ShopPlatinumOffer {
    ClaimableReward reward;
    int price = 0;
    bool claimed = false;
};
DESCRIBE(ShopPlatinumOffer, reward, price, claimed)

// The shop that an event defines; UserEventShop is a player's own copy of it.
struct EventShopOffer {
    ClaimableRewardType claimableRewardType{};
    std::string subType;
    int price = 0, oldPrice = 0;
    VirtualCurrency currency{};
    int amount = 0, maxClaimCount = 0;
};
DESCRIBE(EventShopOffer, claimableRewardType, subType, price, oldPrice, currency, amount, maxClaimCount)

struct EventShop {
    std::vector<EventShopOffer> offers;
};
DESCRIBE(EventShop, offers)

struct UserEventShopOffer {
    ClaimableReward reward;
    int price = 0, oldPrice = 0;
    VirtualCurrency currency{};
    int claimCount = 0, maxClaimCount = 0;
};
DESCRIBE(UserEventShopOffer, reward, price, oldPrice, currency, claimCount, maxClaimCount)

struct UserEventShop {
    std::vector<UserEventShopOffer> offers;
};
DESCRIBE(UserEventShop, offers)

// A player's part in each of the collection events.
struct UserPirateEvent {
    std::string id;
    int keys = 0;
    UserEventShop shop;
};
DESCRIBE(UserPirateEvent, id, keys, shop)

struct UserHalloweenEvent {
    std::string id;
    int pumpkins = 0;
    UserEventShop shop;
};
DESCRIBE(UserHalloweenEvent, id, pumpkins, shop)

struct UserChristmasEvent {
    std::string id;
    int candyCanes = 0, biscuits = 0;
    std::vector<bool> foundBiscuits;  // one for each hidden biscuit
    UserEventShop shop;
};
DESCRIBE(UserChristmasEvent, id, candyCanes, biscuits, foundBiscuits, shop)

struct UserEasterEvent {
    std::string id;
    int eggs = 0;
    UserEventShop shop;
};
DESCRIBE(UserEasterEvent, id, eggs, shop)

}
