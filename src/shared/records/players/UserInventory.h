// All that a player owns, as the backend keeps it. Between two answers of the backend the client repeats on
// its copy what the backend has just done, so that screens show the new state at once.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/economy/Pass.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/economy/ScienceUpgrade.h"
#include "src/shared/records/economy/Shop.h"
#include "src/shared/records/economy/TrophyRoad.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

class PlayerSession;
struct RacePlayerResult;
struct TeamSurvivalRacePlayerResult;

// A message in the inbox.
struct UserNotification {
    std::string id;
    LocalizedTexts texts;
    std::optional<ClaimableReward> reward;
    std::string requiredAppVersion;
    int requiredSeason = 0;
};
DESCRIBE(UserNotification, id, texts, reward, requiredAppVersion, requiredSeason)

DESCRIBED_ENUM(RewardState, UNAVAILABLE, AVAILABLE, CLAIMED)

struct UserInventory {
    std::string id;
    int coins = 0, diamonds = 0;
    int tokenDoublers = 0;
    int platinumTrophies = 0;
    int sciencePoints = 0, scienceXpDoublers = 0;
    std::vector<std::string> playerIcons, skins, gliderSkins, hookSkins;
    OrderedMap<std::string, int> trails;  // how many of each; a trail has the id of its blueprint
    std::vector<std::string> blueprints;
    OrderedMap<std::string, int> materials;
    std::vector<Reward> pendingRewards;               // not yet shown to the player
    OrderedMap<std::string, std::string> trophyRoad;  // names of TrophyRoadRewardState by reward id
    OrderedMap<std::string, UserPass> passes;         // by season
    std::vector<Feature> features;
    std::vector<ShopDailyOffer> dailyOffers;
    DateTime nextDailyOfferRefreshDate = UNIX_EPOCH;
    std::vector<ShopSkinOffer> skinOffers;
    DateTime nextSkinOfferRefreshDate = UNIX_EPOCH;
    bool hasFreeNameChange = false;
    std::vector<std::string> purchasedOffers, receivedOffers;  // special offers that don't come again
    std::vector<UserNotification> notifications;
    std::optional<UserPirateEvent> pirateEvent;
    std::optional<UserHalloweenEvent> halloweenEvent;
    std::optional<UserChristmasEvent> christmasEvent;
    std::optional<UserEasterEvent> easterEvent;
    std::vector<ScienceUpgradeType> scienceUpgrades;
    OrderedMap<Rarity, OrderedMap<TrailCategory, int>> craftingCounts;
    int scraps = 0, totalScrapCount = 0;
    int scrapLimitCurrentAmount = 0;  // scrapped since the last daily reset
    DateTime nextScrapLimitRefreshDate = UNIX_EPOCH;
    int adFreeRaceCount = 0;
    bool tokenRefillAvailable = false;
    DateTime nextTokenRefillAvailableDate = UNIX_EPOCH;
    std::optional<AdOffer> adOffer;
    int adOfferRaceCount = 0;
    bool adsUpdateRewardClaimed = false;
    int practiceGhostFreeCount = 0;
    std::vector<std::string> seenGlobalNotifications;
    std::vector<std::string> freeStuffClaimed;
    int stars = 0;
    std::vector<std::string> emotes;
    int supporterPoints = 0;
    RewardState preregistrationReward{};

    // Season passes. The reference holds until another season is added.
    UserPass& GetUserPass(int season);
    std::vector<UserPass> GetPastPasses(int currentSeason) const;
    // Seasons before the last one that still have something to claim.
    std::vector<UserPass> GetPassesThatNeedToBeClaimed(int currentSeason) const;
    // The current one, and past ones that the player has, newest first: two at most.
    std::vector<const Pass*> GetPurchasablePasses(int currentSeason) const;

    TrophyRoadRewardState GetTrophyRoadState(const std::string& rewardId) const;
    bool HasPlatinumShop(const std::vector<std::string>& seenPlatinumSkins) const;
    bool HasStarShop(const std::vector<std::string>& seenStarSkins) const;
    int GetNameChangeCost() const;  // diamonds
    bool CanAccessSecretSkinEvent() const;

    void ProcessRaceResult(const RacePlayerResult& result, PlayerSession& session);
    void ProcessTeamSurvivalRaceResult(const TeamSurvivalRacePlayerResult& result, PlayerSession& session);
    // Queues the reward for the reward screen and applies its items; a second time it does nothing.
    void AddReward(const Reward& reward, PlayerSession& session);
    // Up to the limit of its rarity; what is too much becomes coins.
    void AddMaterial(const std::string& materialId, int amount, PlayerSession& session);
    // Unlocks what that many trophies reach.
    void UpdateTrophyRoad(int trophies, PlayerSession& session);
    void UpdateScrapLimit(DateTime now);
    void UpdateShopOffers(const UserInventory& other);

private:
    void AddItem(const RewardItem& item, PlayerSession& session);
};
DESCRIBE(
    UserInventory, id, coins, diamonds, tokenDoublers, platinumTrophies, sciencePoints, scienceXpDoublers,
    playerIcons, skins, gliderSkins, hookSkins, trails, blueprints, materials, pendingRewards, trophyRoad,
    passes, features, dailyOffers, nextDailyOfferRefreshDate, skinOffers, nextSkinOfferRefreshDate,
    hasFreeNameChange, purchasedOffers, receivedOffers, notifications, pirateEvent, halloweenEvent,
    christmasEvent, easterEvent, scienceUpgrades, craftingCounts, scraps, totalScrapCount,
    scrapLimitCurrentAmount, nextScrapLimitRefreshDate, adFreeRaceCount, tokenRefillAvailable,
    nextTokenRefillAvailableDate, adOffer, adOfferRaceCount, adsUpdateRewardClaimed, practiceGhostFreeCount,
    seenGlobalNotifications, freeStuffClaimed, stars, emotes, supporterPoints, preregistrationReward)
JSON_COMPILED_ONCE(UserInventory)

}
