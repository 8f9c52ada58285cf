/*
 * Repeats on a player's inventory what races, rewards and trophies bring, and answers which passes
 * and shops are open. Rewards go through AddReward, which queues them and hands their items to
 * AddItem one by one; from there materials are capped and tokens move the season pass. A race
 * result mixes final values, which overwrite, with rewards, which add, so the order of its steps
 * matters. Alerts and statistics leave through the session.
 */
#include "src/shared/records/players/UserInventory.h"

#include <algorithm>

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/AnalyticsEvents.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/economy/DailyLimit.h"
#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/players/PlayerSession.h"

namespace Brastel {

// Purchases name an offer by its place in the list. So one that only a newer version knows leaves an empty
// place, without an amount, which nobody is shown.
template <class Offer>
static void ReadOffers(const Json& json, std::vector<Offer>& offers) {
    // Cleared first, so absent JSON gives an empty list and not the offers from before.
    offers.clear();
    if (json.IsNone()) return;
    const Detail::RemovableScope scope;
    for (const Json& element : json.GetElements()) {
        try {
            offers.push_back(FromJson<Offer>(element));
        } catch (...) {
            // The size is still the index of the failed element, as nothing was pushed for it yet.
            // If the third of five can't be read, index 2 is reported and then filled, and the
            // last two keep indices 3 and 4.
            Detail::LeaveOut(offers.size());
            offers.push_back({.claimed = true});
        }
    }
}
static void FromJson(const Json& json, std::vector<ShopDailyOffer>& offers) { ReadOffers(json, offers); }
static void FromJson(const Json& json, std::vector<ShopSkinOffer>& offers) { ReadOffers(json, offers); }

COMPILE_JSON(UserInventory)

namespace {

void SetTrophyRoadState(
    UserInventory& inventory, const std::string& id, TrophyRoadRewardState state, PlayerSession& session) {
    // Stored as the name of the state, which GetTrophyRoadState parses back. Only UNLOCKED lights
    // an alert, since a claimed reward leaves the player nothing to do.
    inventory.trophyRoad.Set(id, std::string(EnumName(state)));
    if (state == TrophyRoadRewardState::UNLOCKED) session.SetAlert("trophyRoadRewards_" + id, 1, false);
}

}

UserPass& UserInventory::GetUserPass(int season) {
    std::string key = std::to_string(season);
    // A new pass gets its season at once, because the searches below compare this field and not
    // the key.
    if (!passes.Has(key)) passes[key].season = season;
    return passes[key];
}

std::vector<UserPass> UserInventory::GetPastPasses(int currentSeason) const {
    std::vector<UserPass> past;
    for (const auto& [key, pass] : passes) {
        // Compared as numbers, since as text "10" would come before "9". The passes returned are
        // copies, so changing them doesn't change the inventory.
        if (pass.season < currentSeason) past.push_back(pass);
    }
    return past;
}

std::vector<UserPass> UserInventory::GetPassesThatNeedToBeClaimed(int currentSeason) const {
    // The season that has just ended can still be finished.
    std::vector<UserPass> past = GetPastPasses(currentSeason - 1);
    // In season 12 the list reaches up to season 10 at this point. Passes that the catalogue
    // doesn't know go too, as their rewards can't be looked up.
    std::erase_if(past, [](const UserPass& userPass) {
        const Pass* pass = GetCatalogues().passes.Find(userPass.season);
        return !pass || !userPass.HasUnclaimedRewards(*pass);
    });
    return past;
}

std::vector<const Pass*> UserInventory::GetPurchasablePasses(int currentSeason) const {
    std::vector<UserPass> past = GetPastPasses(currentSeason);
    std::ranges::stable_sort(past, std::greater(), &UserPass::season);
    std::vector<const Pass*> purchasable;
    auto add = [&](int season) {
        const Pass* pass = GetCatalogues().passes.Find(season);
        // The limit counts only passes found in the catalogue. In season 12, with passes of 11 and
        // 9, the result is 12 and 11; if the catalogue lacks 12, it is 11 and 9.
        if (pass && purchasable.size() < 2) purchasable.push_back(pass);
    };
    add(currentSeason);
    for (const UserPass& userPass : past) add(userPass.season);
    return purchasable;
}

// A reward without an entry counts as LOCKED.
TrophyRoadRewardState UserInventory::GetTrophyRoadState(const std::string& rewardId) const {
    TrophyRoadRewardState state = TrophyRoadRewardState::LOCKED;
    if (const std::string* name = trophyRoad.Find(rewardId)) TryParseEnum(*name, state);
    return state;
}

bool UserInventory::HasPlatinumShop(const std::vector<std::string>& seenPlatinumSkins) const {
    // Having seen a skin is enough, so the shop stays after the last trophy is spent.
    return platinumTrophies >= 1 || !seenPlatinumSkins.empty();
}

bool UserInventory::HasStarShop(const std::vector<std::string>& seenStarSkins) const {
    return stars >= 1 || !seenStarSkins.empty();
}

int UserInventory::GetNameChangeCost() const { return Constants::CHANGE_NAME_COST; }

bool UserInventory::CanAccessSecretSkinEvent() const { return Contains(features, Feature::HARD_LEVELS); }

void UserInventory::ProcessRaceResult(const RacePlayerResult& result, PlayerSession& session) {
    // Set before the rewards are applied, so that doublers among them come on top. Afterwards,
    // this line would wipe them out.
    tokenDoublers = result.tokenDoublers;
    for (const std::string& id : result.trophyRoadRewardsUnlocked) {
        SetTrophyRoadState(*this, id, TrophyRoadRewardState::UNLOCKED, session);
    }
    // Comes after the unlocked ones, so that a reward in both lists ends as CLAIMED.
    for (const std::string& id : result.trophyRoadRewardsClaimed) {
        SetTrophyRoadState(*this, id, TrophyRoadRewardState::CLAIMED, session);
    }
    for (const Reward& reward : result.rewards) AddReward(reward, session);

    const UserPass& newPass = result.userPass;
    std::string season = std::to_string(newPass.season);
    const UserPass* oldPass = passes.Find(season);
    // Has to be compared before Set below, which replaces the pass that oldPass points to. A
    // season without an earlier pass doesn't count as a climb.
    bool climbed = oldPass && oldPass->step < newPass.step;
    passes.Set(season, newPass);

    adFreeRaceCount = result.adFreeRaceCount;
    tokenRefillAvailable = result.tokenRefillAvailable;
    adOfferRaceCount = result.adOfferRaceCount;
    // A result without an offer leaves the earlier one in place.
    if (result.adOffer) adOffer = result.adOffer;

    if (!climbed) return;
    int days = newPass.GetDays(session.Now());
    session.LogEvent(
        Analytics::EVENT_UNLOCK_PASS_STEP,
        {{"season", newPass.season}, {"step", newPass.step}, {"days", days}});
    const Pass* pass = GetCatalogues().passes.Find(newPass.season);
    // Reached only after a climb, so completion isn't logged again by later races that stay on the
    // last step.
    if (pass && newPass.step == pass->LastStep()) {
        session.LogEvent(Analytics::EVENT_COMPLETE_PASS, {{"season", newPass.season}, {"days", days}});
    }
}

void UserInventory::ProcessTeamSurvivalRaceResult(
    const TeamSurvivalRacePlayerResult& result, PlayerSession& session) {
    for (const Reward& reward : result.rewards) AddReward(reward, session);
}

void UserInventory::AddReward(const Reward& reward, PlayerSession& session) {
    // Only rewards still in the queue are compared; once one has been removed, its id is no longer
    // known here.
    if (FindBy(pendingRewards, &Reward::id, reward.id)) return;
    pendingRewards.push_back(reward);
    for (const RewardItem& item : reward.items) AddItem(item, session);
}

void UserInventory::AddItem(const RewardItem& item, PlayerSession& session) {
    // For things owned once: the amount is ignored, and a duplicate neither adds an entry nor
    // lights an alert.
    auto collect = [&](std::vector<std::string>& owned, const char* alert) {
        if (Contains(owned, item.subType)) return;
        owned.push_back(item.subType);
        session.SetAlert(alert + item.subType, 1, true);
    };
    switch (item.type) {
        case RewardItemType::COINS:
        case RewardItemType::CONVERTED_COINS:
            coins += item.amount;
            break;
        case RewardItemType::DIAMONDS:
            diamonds += item.amount;
            break;
        case RewardItemType::TOKENS: {
            // Tokens go to the pass of the session's season, which is created if needed. They
            // count even when the catalogue lacks that season; only the step then stays as it was.
            UserPass& userPass = GetUserPass(session.SeasonNumber());
            userPass.tokens += item.amount;
            if (const Pass* pass = GetCatalogues().passes.Find(userPass.season)) userPass.UpdateStep(*pass);
            break;
        }
        case RewardItemType::TOKEN_DOUBLERS:
            tokenDoublers += item.amount;
            break;
        case RewardItemType::PLATINUM_TROPHIES:
            platinumTrophies += item.amount;
            break;
        case RewardItemType::STARS:
            stars += item.amount;
            break;
        case RewardItemType::PLAYER_ICON:
            collect(playerIcons, "playerIcons_");
            break;
        case RewardItemType::SKIN:
            collect(skins, "skins_");
            break;
        case RewardItemType::GLIDER_SKIN:
            collect(gliderSkins, "gliderSkins_");
            break;
        case RewardItemType::HOOK_SKIN:
            collect(hookSkins, "hookSkins_");
            break;
        case RewardItemType::BLUEPRINT:
            collect(blueprints, "blueprints_");
            break;
        case RewardItemType::EMOTE:
            collect(emotes, "emotes_");
            break;
        case RewardItemType::MATERIAL:
            AddMaterial(item.subType, item.amount, session);
            break;
        case RewardItemType::FEATURE: {
            Feature feature{};
            // A feature name that can't be parsed is passed over, and the other items of the
            // reward still apply.
            if (TryParseEnum(item.subType, feature) && !Contains(features, feature))
                features.push_back(feature);
            break;
        }
        case RewardItemType::PASS:
        case RewardItemType::SUPPORTER_POINTS:
            break;  // the backend's next answer brings them
    }
}

void UserInventory::AddMaterial(const std::string& materialId, int amount, PlayerSession& session) {
    const Material* material = GetCatalogues().FindMaterial(materialId);
    // A material missing from the catalogue gets the limit of a common one.
    int limit = Constants::MATERIAL_LIMITS[material ? material->rarity : Rarity::COMMON];
    // Asked before the next line, because indexing creates the entry and the material would never
    // look new.
    bool isNew = !materials.Has(materialId);
    int& count = materials[materialId];
    count += amount;
    if (count > limit) {
        // With a limit of 100, 95 held and 20 added, the count reaches 115: 15 are paid out in
        // coins at the conversion rate, and 100 remain.
        coins += (count - limit) * Constants::CONVERTED_COINS.At(RewardItemType::MATERIAL);
        count = limit;
    }
    if (isNew) session.SetAlert("materials_" + materialId, 1, true);
}

void UserInventory::UpdateTrophyRoad(int trophies, PlayerSession& session) {
    for (const TrophyRoadReward& step : GetCatalogues().trophyRoad.rewards) {
        std::string id = step.GetId();
        const std::string* state = trophyRoad.Find(id);
        // No entry means still locked. Steps already unlocked or claimed are skipped, so repeated
        // calls light no second alert. The loop goes on past a step that is too high, so the order
        // of the catalogue doesn't matter.
        if (step.trophies > trophies || (state && *state != "LOCKED")) continue;
        if (step.reward.type != ClaimableRewardType::FEATURE) {
            SetTrophyRoadState(*this, id, TrophyRoadRewardState::UNLOCKED, session);
            continue;
        }
        // What opens a part of the game isn't worth a walk to the trophy road.
        AddReward(
            {.id = step.reward.id,
             .claimableRewardType = ClaimableRewardType::FEATURE,
             .items = {{RewardItemType::FEATURE, step.reward.subType, 1}}},
            session);
        // Claimed straight away, so the next call skips this step even when its reward has left
        // the queue.
        SetTrophyRoadState(*this, id, TrophyRoadRewardState::CLAIMED, session);
    }
}

void UserInventory::UpdateScrapLimit(DateTime now) {
    UpdateDailyLimit(
        scrapLimitCurrentAmount, nextScrapLimitRefreshDate, Constants::SCRAP_LIMIT_REFRESH_SECONDS, now);
}

void UserInventory::UpdateShopOffers(const UserInventory& other) {
    // Each list is taken together with its refresh date, so the two keep matching. Everything else
    // in the inventory stays untouched.
    dailyOffers = other.dailyOffers;
    nextDailyOfferRefreshDate = other.nextDailyOfferRefreshDate;
    skinOffers = other.skinOffers;
    nextSkinOfferRefreshDate = other.nextSkinOfferRefreshDate;
}

}
