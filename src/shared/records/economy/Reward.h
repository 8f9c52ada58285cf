// Rewards: what the backend has granted, and what is on offer or waits to be claimed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/economy/Rarity.h"

namespace Brastel {

struct UserInventory;

// CONVERTED_COINS are given in place of an item that the player had already.
DESCRIBED_ENUM(
    RewardItemType, COINS, CONVERTED_COINS, DIAMONDS, TOKENS, TOKEN_DOUBLERS, PLATINUM_TROPHIES, PLAYER_ICON,
    SKIN, GLIDER_SKIN, HOOK_SKIN, BLUEPRINT, MATERIAL, FEATURE, PASS, SUPPORTER_POINTS, STARS, EMOTE)

DESCRIBED_ENUM(
    ClaimableRewardType, BOX, BIG_BOX, MEGA_BOX, MEGA_BOX_EPIC, COINS, DIAMONDS, TOKENS, TOKEN_DOUBLERS,
    PLATINUM_TROPHIES, PLAYER_ICON, SKIN, GLIDER_SKIN, HOOK_SKIN, BLUEPRINT, BLUEPRINT_FROM_RARITY, MATERIAL,
    CHOOSABLE_MATERIAL, FEATURE, PASS, SUPPORTER_POINTS, STARS, EMOTE)

bool IsBox(ClaimableRewardType type);
bool ShowInfoButton(ClaimableRewardType type);

// What a player unlocks on the way.
DESCRIBED_ENUM(
    Feature, MEDIUM_LEVELS, HARD_LEVELS, SEASON_LEVELS, RANKED_LEVELS, CLUBS, EVENTS, SCIENCE_LAB,
    SUPPORTER_PASS, EPIC_SUPPORTER_PASS)

std::string GetText(Feature feature);

// One line of a granted reward.
struct RewardItem {
    RewardItemType type{};
    std::string subType;  // id of the cosmetic, blueprint or material, or name of the feature
    int amount = 0;

    bool ShouldShow() const { return type != RewardItemType::SUPPORTER_POINTS; }
    bool HasAmount() const;             // it is counted
    std::string GetText() const;        // its name
    std::string GetAmountText() const;  // how many, or that it is new
    std::string GetSprite() const;      // empty for cosmetics, which the screens draw themselves
    std::optional<Rarity> GetRarity() const;
    std::string GetTopPopupText() const;  // "+25" with the picture of what is counted; else empty
};
DESCRIBE(RewardItem, type, subType, amount)

struct Reward {
    std::string id;
    ClaimableRewardType claimableRewardType{};  // what was claimed; its contents are the items
    std::vector<RewardItem> items;
    bool duplicated = false;  // the player had it doubled

    bool ShouldShow() const;
};
DESCRIBE(Reward, id, claimableRewardType, items, duplicated)

struct ClaimableReward {
    std::string id;
    ClaimableRewardType type{};
    std::string subType;  // an id, the name of a rarity or feature, or a season, as the type needs
    int amount = 0;

    std::string GetText() const;
    std::string GetSprite() const;  // empty for cosmetics, which the screens draw themselves
    Color GetSpriteColor() const;
    Color GetBackgroundColor() const;
    std::optional<Rarity> GetRarity() const;
    bool IsOwned(const UserInventory& inventory) const;
};
DESCRIBE(ClaimableReward, id, type, subType, amount)

// A reward for watching an advertisement.
struct AdOffer {
    ClaimableReward reward;
    bool claimed = false;
    DateTime endDate;

    bool IsActive(DateTime now) const;
    int64_t GetRemainingTimeMillis(DateTime now) const;
};
DESCRIBE(AdOffer, reward, claimed, endDate)

}
