// What players claim, craft and change of what they own.
#include <algorithm>

#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/InventoryCalls.h"
#include "src/shared/records/economy/Offer.h"

namespace Brastel {

namespace {

using enum InventoryServiceResult;

// GetMaterial holds amounts to this before scraps are counted from them.
constexpr int MOST_AT_ONCE = 500;
// Offers that run out wait for who watches an advertisement for them.
constexpr TimeSpan TO_WATCH = TimeSpan::FromMinutes(2);

// What runs out of date refuses whoever plays an old version.
void RequireVersion(const Call& call, const std::string& requiredAppVersion) {
    // Callers ask this before they mark anything as seen or used, so the reward is still there
    // after an update.
    if (IsOlderVersion(call.GetUser().appVersion, requiredAppVersion)) throw Refusal(NEED_UPDATE);
}

// A pass that the player has, and its steps.
struct OwnPass {
    // Refers to the entry inside the player's inventory, so a change through it needs no writing
    // back. A const OwnPass still allows that, as const doesn't reach through a reference.
    UserPass& own;
    const Pass& pass;
};
// The season must be known to the catalogue and be among the player's passes. The catalogue finds
// it by number, the inventory by the same number as text.
OwnPass EditPass(Call& call, int season) {
    UserInventory& inventory = call.EditInventory();
    const Pass* pass = GetCatalogues().passes.Find(season);
    UserPass* own = inventory.passes.Find(std::to_string(season));
    Require(pass && own);
    return {*own, *pass};
}
// Steps count from 0, and the last one is included. This has to run before a step from the client
// is used as an index into the pass's steps.
void RequireStep(const Pass& pass, int step) { Require(step >= 0 && step <= pass.LastStep()); }

// A step is found by its trophies and version together, then its state decides: a locked or
// claimed one is refused, and what remains is marked and given.
Reward ClaimTrophyRoadReward(Call& call, int trophies, int version, const std::string& chosenMaterialId) {
    const auto& steps = GetCatalogues().trophyRoad.rewards;
    const auto step = std::ranges::find_if(
        steps, [&](const auto& other) { return other.trophies == trophies && other.version == version; });
    Require(step != steps.end());
    UserInventory& inventory = call.EditInventory();
    const TrophyRoadRewardState state = inventory.GetTrophyRoadState(step->GetId());
    if (state == TrophyRoadRewardState::LOCKED) throw Refusal(REWARD_LOCKED);
    if (state == TrophyRoadRewardState::CLAIMED) throw Refusal(REWARD_ALREADY_CLAIMED);
    // The state is kept as the enum's name, not its number.
    inventory.trophyRoad.Set(step->GetId(), std::string(EnumName(TrophyRoadRewardState::CLAIMED)));
    return Give(call.server, inventory, step->reward, chosenMaterialId);
}

// Season 3 and step 12 give "3.12"; the dot keeps that apart from season 31 and step 2. Claiming
// and refilling must build the key in the same way to find the same date.
std::string ClaimKey(int season, int step) { return std::to_string(season) + "." + std::to_string(step); }

// Free and paid rewards of a step are claimed apart, each with its own list. A step is open as
// soon as the player's own step has reached it, so with own step 5 the steps 0 to 5 can be
// claimed.
Reward ClaimPassReward(Call& call, int season, int step, bool paid, const std::string& chosenMaterialId) {
    const OwnPass pass = EditPass(call, season);
    RequireStep(pass.pass, step);
    if (step > pass.own.step) throw Refusal(REWARD_LOCKED);
    std::vector<int>& claimed = paid ? pass.own.paidStepsClaimed : pass.own.freeStepsClaimed;
    if (Contains(claimed, step)) throw Refusal(REWARD_ALREADY_CLAIMED);
    claimed.push_back(step);
    // RefillPassReward measures its time limit from this date, so only free claims need one.
    if (!paid) EditLedger(call.store, call.userId).freeClaims.Set(ClaimKey(pass.pass.season, step), call.now);
    const PassStep& rewards = pass.pass.steps[step];
    return Give(
        call.server, call.EditInventory(), paid ? rewards.paidReward : rewards.freeReward, chosenMaterialId);
}

// Leaves no mark of a claim: the price in tokens is what limits it, and on the last step it can be
// claimed again for as long as the tokens last.
Reward ClaimPassEndReward(Call& call, int season) {
    const OwnPass pass = EditPass(call, season);
    if (pass.own.step < pass.pass.LastStep()) throw Refusal(REWARD_LOCKED);
    Spend(pass.own.tokens, Constants::PASS_END_REWARD_TOKENS, NOT_ENOUGH_TOKENS);
    return Give(call.server, call.EditInventory(), Constants::PASS_END_REWARD);
}

// Makes a claimed free reward claimable once more. It gives nothing itself: it takes the step off
// the claimed list, and the player then calls ClaimPassReward a second time.
void RefillPassReward(Call& call, int season, int step) {
    const OwnPass pass = EditPass(call, season);
    RequireStep(pass.pass, step);
    if (step > pass.own.step) throw Refusal(REWARD_LOCKED);
    if (Contains(pass.own.freeStepsRefilled, step)) throw Refusal(REWARD_ALREADY_REFILLED);
    if (!Contains(pass.own.freeStepsClaimed, step)) throw Refusal(REWARD_READY_TO_BE_CLAIMED);
    const ClaimableReward& reward = pass.pass.steps[step].freeReward;
    // Boxes can be refilled whatever their amount, chosen materials only up to a limit, and other
    // kinds not at all.
    const bool isRefillable = reward.type == ClaimableRewardType::BOX ||
                              (reward.type == ClaimableRewardType::CHOOSABLE_MATERIAL &&
                               reward.amount <= Constants::PASS_REWARD_REFILL_MAX_CHOOSABLE_MATERIALS);
    // The client counts from the answer to its claim.
    const TimeSpan time = TimeSpan::FromSeconds(Constants::PASS_REWARD_REFILL_DURATION_SECONDS) + TO_WATCH;
    // Null when no claim of this step was written down, which is refused below like a claim that
    // is too long ago.
    const DateTime* claimDate =
        EditLedger(call.store, call.userId).freeClaims.Find(ClaimKey(pass.pass.season, step));
    if (!isRefillable || !claimDate || call.now - *claimDate > time) throw Refusal(OFFER_UNAVAILABLE);
    std::erase(pass.own.freeStepsClaimed, step);
    // This mark stays after the second claim. That claim writes a new date, so without the mark
    // the step could be refilled again and again.
    pass.own.freeStepsRefilled.push_back(step);
}

// Moving the step on is all it takes to open the next rewards, as claims compare with it. The end
// is checked first, so that no skip is spent where there is no further step.
void SkipPassStepFree(Call& call, int season) {
    const OwnPass pass = EditPass(call, season);
    if (pass.own.step >= pass.pass.LastStep()) throw Refusal(END_OF_PASS_REACHED);
    Spend(pass.own.freeSkips, 1, NO_FREE_SKIPS);
    ++pass.own.step;
}

void SkipPassStep(Call& call, int season) {
    const OwnPass pass = EditPass(call, season);
    if (pass.own.step >= pass.pass.LastStep()) throw Refusal(END_OF_PASS_REACHED);
    // Diamonds belong to the inventory and not to the pass, unlike the free skips above.
    Spend(call.EditInventory().diamonds, Constants::SKIP_PASS_STEP_COST, NOT_ENOUGH_DIAMONDS);
    ++pass.own.step;
}

// An id that isn't found is no error. A deleted reward can no longer be doubled, since
// DuplicateReward looks for it among the pending ones.
void DeletePendingReward(Call& call, const std::string& rewardId) {
    std::erase_if(
        call.EditInventory().pendingRewards, [&](const Reward& reward) { return reward.id == rewardId; });
}

// Checks the blueprint, the slots, the coins and the stock, and only then lets CraftTrail change
// anything, so a refusal leaves the inventory as it was.
void Craft(Call& call, const std::string& trailId, const std::vector<CraftingMaterial>& slots) {
    UserInventory& inventory = call.EditInventory();
    const Blueprint* blueprint = GetCatalogues().FindBlueprint(trailId);
    if (!blueprint || !Contains(inventory.blueprints, trailId)) throw Refusal(ITEM_NOT_OWNED);
    // Slots and the blueprint's materials belong together by position, so their numbers must match
    // before the loop uses one index for both.
    if (slots.size() != blueprint->materials.size()) throw Refusal(INVALID_MATERIALS);
    // Two slots that take 3 and 2 of one material add up to 5 here, so a player with 4 is refused.
    // Checked slot by slot, both would pass.
    OrderedMap<std::string, int> materials, trails;  // that it takes; the same thing may lie in several slots
    for (size_t n = 0; n < slots.size(); ++n) {
        // True when exactly one of the two ids is filled: with both empty or both filled the
        // comparisons are equal.
        const bool isOneThing = slots[n].materialId.empty() != slots[n].trailId.empty();
        if (!isOneThing || !blueprint->materials[n].IsValidMaterial(slots[n]))
            throw Refusal(INVALID_MATERIALS);
        (slots[n].materialId.empty() ? trails[slots[n].trailId] : materials[slots[n].materialId]) +=
            blueprint->materials[n].amount;
    }
    if (inventory.coins < Constants::CRAFTING_COST[blueprint->rarity]) throw Refusal(NOT_ENOUGH_COINS);
    for (const auto& [id, amount] : materials) {
        if (inventory.materials.GetOr(id, 0) < amount) throw Refusal(NOT_ENOUGH_MATERIALS);
    }
    for (const auto& [id, amount] : trails) {
        if (inventory.trails.GetOr(id, 0) < amount) throw Refusal(NOT_ENOUGH_MATERIALS);
    }
    CraftTrail(*blueprint, slots, call.EditUser(), inventory);
}

// The player picks the skin, so it has to be a common one that the shop offers. The answer starts
// with it, and the gifts from the server's numbers follow as rewards of their own.
std::vector<Reward> ClaimPreregistrationReward(Call& call, const std::string& skinId) {
    UserInventory& inventory = call.EditInventory();
    const Skin* skin = GetCatalogues().FindSkin(skinId);
    Require(skin && skin->rarity == Rarity::COMMON && skin->shopEnabled);
    if (inventory.preregistrationReward == RewardState::UNAVAILABLE) throw Refusal(REWARD_LOCKED);
    if (inventory.preregistrationReward == RewardState::CLAIMED) throw Refusal(REWARD_ALREADY_CLAIMED);
    // Marked before anything is given, so the state has already changed when the first reward is
    // added.
    inventory.preregistrationReward = RewardState::CLAIMED;
    std::vector<Reward> rewards{
        Give(call.server, inventory, {.type = ClaimableRewardType::SKIN, .subType = skin->id, .amount = 1})};
    for (const Json& gift : call.server.numbers["gifts"]["preregistrationBesidesTheSkin"].GetElements()) {
        rewards.push_back(Give(call.server, inventory, ReadReward(gift)));
    }
    return rewards;
}

// Notifications may come without a reward; then the answer is empty and nothing is added.
std::optional<Reward> GiveIfAny(
    Call& call, const std::optional<ClaimableReward>& reward, const std::string& chosenMaterialId) {
    if (!reward) return std::nullopt;
    return Give(call.server, call.EditInventory(), *reward, chosenMaterialId);
}

// The notification lies in the player's own inventory, so dismissing it removes it, and with it
// the chance to take its reward twice.
std::optional<Reward> DismissNotification(
    Call& call, const std::string& notificationId, const std::string& chosenMaterialId) {
    std::vector<UserNotification>& notifications = call.EditInventory().notifications;
    const UserNotification* found = FindBy(notifications, &UserNotification::id, notificationId);
    if (!found) throw Refusal(NOTIFICATION_NOT_FOUND);
    // A copy, because the pointer leads into the vector that is about to shrink, and the reward is
    // still needed afterwards.
    const UserNotification notification = *found;
    RequireVersion(call, notification.requiredAppVersion);
    std::erase_if(notifications, [&](const UserNotification& other) { return other.id == notification.id; });
    return GiveIfAny(call, notification.reward, chosenMaterialId);
}

// These notifications come from the server's numbers and are the same for all players. They can't
// be removed for one of them, so the player's inventory remembers which ids were seen.
std::optional<Reward> DismissGlobalNotification(
    Call& call, const std::string& id, const std::string& chosenMaterialId) {
    const auto all = FromJson<std::vector<GlobalNotification>>(call.server.numbers["globalNotifications"]);
    const GlobalNotification* notification = FindBy(all, &GlobalNotification::id, id);
    // One that ends at this very moment still counts.
    if (!notification || notification->endDate < call.now) throw Refusal(NOTIFICATION_NOT_FOUND);
    std::vector<std::string>& seen = call.EditInventory().seenGlobalNotifications;
    if (Contains(seen, id)) throw Refusal(NOTIFICATION_ALREADY_SEEN);
    RequireVersion(call, notification->requiredAppVersion);
    seen.push_back(id);
    return GiveIfAny(call, notification->reward, chosenMaterialId);
}

// The feature, earlier purchases and requirements are checked before any points are spent.
Reward BuyScienceUpgrade(Call& call, ScienceUpgradeType type) {
    const ScienceUpgrade* upgrade = FindBy(GetCatalogues().scienceUpgrades, &ScienceUpgrade::type, type);
    Require(upgrade);
    UserInventory& inventory = call.EditInventory();
    if (!Contains(inventory.features, Feature::SCIENCE_LAB)) throw Refusal(FEATURE_LOCKED);
    if (Contains(inventory.scienceUpgrades, type)) throw Refusal(REWARD_ALREADY_CLAIMED);
    // Each requirement must have been bought already; buying an upgrade doesn't bring along the
    // ones before it.
    for (ScienceUpgradeType requirement : upgrade->requirements) {
        if (!Contains(inventory.scienceUpgrades, requirement))
            throw Refusal(MISSING_SCIENCE_UPGRADE_REQUIREMENT);
    }
    Spend(inventory.sciencePoints, upgrade->price, NOT_ENOUGH_SCIENCE_POINTS);
    // Besides recording the purchase, this is what other calls look at: Scrap and
    // BuyMaterialWithScraps refuse players without SCRAPS in this list.
    inventory.scienceUpgrades.push_back(type);
    return Give(call.server, inventory, upgrade->reward);
}

// Adds only what is lacking, so the lists get no duplicates and keep the order that they had.
void FillCosmetics(Call& call) {
    UserInventory& inventory = call.EditInventory();
    const Catalogues& catalogues = GetCatalogues();
    auto fill = [](std::vector<std::string>& owned, const auto& all) {
        for (const auto& thing : all) {
            if (!Contains(owned, thing.id)) owned.push_back(thing.id);
        }
    };
    fill(inventory.skins, catalogues.skins);
    fill(inventory.gliderSkins, catalogues.gliderSkins);
    fill(inventory.hookSkins, catalogues.hookSkins);
    fill(inventory.playerIcons, catalogues.playerIcons);
    fill(inventory.blueprints, catalogues.blueprints);
    // Trails are kept as counts and not as a list of ids, so the lambda above doesn't fit them.
    for (const Blueprint& blueprint : catalogues.blueprints) inventory.trails.Add(blueprint.id, 1);
    for (const Json& emote : call.server.numbers["emotes"].GetElements()) {
        if (!Contains(inventory.emotes, emote.ToText())) inventory.emotes.push_back(emote.ToText());
    }
}

void FillMaterials(Call& call) {
    UserInventory& inventory = call.EditInventory();
    for (const Material& material : GetCatalogues().materials) {
        // Replaces the count instead of adding to it, so a material ends exactly at its rarity's
        // limit. Materials that the player never had get an entry too, which makes them buyable
        // with scraps.
        inventory.materials.Set(material.id, Constants::MATERIAL_LIMITS[material.rarity]);
    }
}

// Some of a material, to be given away or bought.
const Material& GetMaterial(const std::string& id, int amount) {
    const Material* material = GetCatalogues().FindMaterial(id);
    // The lower bound matters as much as the upper: an amount of -5 would pass the comparisons
    // with stock and limits in the calls below.
    Require(material && amount >= 1 && amount <= MOST_AT_ONCE);
    return *material;
}

// Tests everything that could forbid the exchange, then leaves the exchange itself to
// ScrapMaterial.
void Scrap(Call& call, const std::string& materialId, int amount) {
    const Material& material = GetMaterial(materialId, amount);
    const int scraps = GetScraps(material, amount);
    UserInventory& inventory = call.EditInventory();
    if (!Contains(inventory.scienceUpgrades, ScienceUpgradeType::SCRAPS)) throw Refusal(FEATURE_LOCKED);
    if (inventory.materials.GetOr(material.id, 0) < amount) throw Refusal(NOT_ENOUGH_MATERIALS);
    // The counter must be brought up to the current time before it is compared on the next line.
    inventory.UpdateScrapLimit(call.now);
    // Two separate limits: this one is for what was scrapped lately, the next for the scraps that
    // the player holds. Reaching either exactly is allowed.
    if (inventory.scrapLimitCurrentAmount + scraps > Constants::SCRAP_LIMIT)
        throw Refusal(SCRAP_LIMIT_REACHED);
    if (inventory.scraps + scraps > Constants::SCRAPS_CAP) throw Refusal(SCRAPS_CAP_REACHED);
    ScrapMaterial(material, amount, inventory);
}

// The way back from Scrap: the price is what GetScraps counts for the same material and amount.
Reward BuyMaterialWithScraps(Call& call, const std::string& materialId, int amount) {
    const Material& material = GetMaterial(materialId, amount);
    UserInventory& inventory = call.EditInventory();
    if (!Contains(inventory.scienceUpgrades, ScienceUpgradeType::SCRAPS)) throw Refusal(FEATURE_LOCKED);
    // An entry with a count of 0 is enough, as it shows that the material is unlocked; only a
    // missing entry is refused.
    const int* count = inventory.materials.Find(material.id);
    if (!count) throw Refusal(CHOSEN_MATERIAL_LOCKED);
    // Checked before paying, so no scraps go for something over the limit. If the limit were 100,
    // a player with 90 could buy 10 but not 11.
    if (*count + amount > Constants::MATERIAL_LIMITS[material.rarity]) throw Refusal(MATERIAL_LIMIT_REACHED);
    Spend(inventory.scraps, GetScraps(material, amount), NOT_ENOUGH_SCRAPS);
    return Give(
        call.server, inventory,
        {.type = ClaimableRewardType::MATERIAL, .subType = material.id, .amount = amount});
}

// Works on a reward that was already given and is still pending: its materials are added a second
// time, other items stay as they are. A reward can be doubled once, and a player can do so once
// per calendar day.
Reward DuplicateReward(Call& call, const std::string& rewardId) {
    UserInventory& inventory = call.EditInventory();
    Reward* reward = FindBy(inventory.pendingRewards, &Reward::id, rewardId);
    if (!reward) throw Refusal(OFFER_UNAVAILABLE);
    if (reward->duplicated) throw Refusal(OFFER_ALREADY_CLAIMED);
    const auto kinds =
        FromJson<std::vector<ClaimableRewardType>>(call.server.numbers["ads"]["duplicateReward"]["kinds"]);
    // A reference into the ledger: it is compared first and overwritten further down, once nothing
    // can refuse any more.
    DateTime& last = EditLedger(call.store, call.userId).duplicateDate;
    // Dates are compared, not hours: after doubling at 23:50, the next is possible at 00:10.
    if (!Contains(kinds, reward->claimableRewardType) || last.Date() == call.now.Date()) {
        throw Refusal(OFFER_UNAVAILABLE);
    }
    last = call.now;
    reward->duplicated = true;
    ServerSession session(call.server);
    for (RewardItem& item : reward->items) {
        if (item.type != RewardItemType::MATERIAL) continue;
        // Has to come before the amount is doubled. Of an item with 3, another 3 are added here,
        // and the reward then shows 6, the total that the player got.
        inventory.AddMaterial(item.subType, item.amount, session);
        item.amount *= 2;
    }
    return *reward;
}

void RefillTokens(Call& call) {
    UserInventory& inventory = call.EditInventory();
    if (!inventory.tokenRefillAvailable) throw Refusal(OFFER_UNAVAILABLE);
    // The pass of the running season; tokens of other seasons' passes are left alone.
    UserPass& pass = inventory.GetUserPass(call.server.SeasonNumber());
    // Sets the full number instead of adding it, so tokens that were left don't come on top.
    pass.tokensAvailable = Constants::TOKEN_LIMIT;
    pass.tokensUpdateDate = call.now;
    inventory.tokenRefillAvailable = false;
    // The refusal above rests on the flag alone; this date isn't compared here.
    inventory.nextTokenRefillAvailableDate =
        call.now + TimeSpan::FromHours(call.server.numbers["tokens"]["refillEveryHours"].ToInt32());
}

Reward ClaimAdOffer(Call& call, const std::string& chosenMaterialId) {
    UserInventory& inventory = call.EditInventory();
    // Asks whether the offer was active two minutes ago. One that ran out at 12:00 can still be
    // claimed at 12:01, since the question is then about 11:59.
    if (!inventory.adOffer || !inventory.adOffer->IsActive(call.now - TO_WATCH))
        throw Refusal(OFFER_UNAVAILABLE);
    if (inventory.adOffer->claimed) throw Refusal(OFFER_ALREADY_CLAIMED);
    inventory.adOffer->claimed = true;
    return Give(call.server, inventory, inventory.adOffer->reward, chosenMaterialId);
}

Reward ClaimAdsUpdateReward(Call& call) {
    UserInventory& inventory = call.EditInventory();
    if (inventory.adsUpdateRewardClaimed) throw Refusal(REWARD_ALREADY_CLAIMED);
    inventory.adsUpdateRewardClaimed = true;
    return Give(call.server, inventory, ReadReward(call.server.numbers["gifts"]["adsUpdate"]));
}

// Only counts down by one; there is no reward to answer with.
void UseFreePracticeGhost(Call& call) {
    Spend(call.EditInventory().practiceGhostFreeCount, 1, NO_FREE_PRACTICE_GHOST);
}

Reward ClaimFreeStuff(Call& call, const std::string& code) {
    const Json* gift = call.server.numbers["gifts"]["freeStuff"].Find(code);
    // A code that the numbers don't list fails here, before the inventory is touched.
    Require(gift);
    UserInventory& inventory = call.EditInventory();
    if (Contains(inventory.freeStuffClaimed, code)) throw Refusal(REWARD_ALREADY_CLAIMED);
    // Remembered by code, so a player can claim each gift once, but several different ones.
    inventory.freeStuffClaimed.push_back(code);
    return Give(call.server, inventory, ReadReward(*gift));
}

// Looks for the code without regard to case or surrounding spaces. A match leads to a claim or a
// refusal within the loop; only a code that matches nothing gets past it and counts as a wrong
// attempt.
Reward ClaimPromoCode(Call& call, const std::string& text) {
    const std::string code(Trim(text));
    // After too many wrong codes even a right one gets the answer of a wrong one, so guessing on
    // tells nothing.
    if (call.server.wrongCodes.IsSpent(call.userId, call.now)) throw Refusal(PROMO_CODE_NOT_FOUND);
    for (const Json& entry : call.server.numbers["promoCodes"].GetElements()) {
        const std::string& id = entry["id"].ToText();
        if (!EqualsIgnoringCase(id, code)) continue;
        RequireVersion(call, FromJson<std::string>(entry["requiredAppVersion"]));
        std::vector<std::string>& used = EditLedger(call.store, call.userId).promoCodes;
        if (Contains(used, id)) throw Refusal(PROMO_CODE_ALREADY_CLAIMED);
        // Keeps the spelling from the numbers and not what was typed, so "abc" and "ABC" can't be
        // claimed as two codes.
        used.push_back(id);
        return Give(call.server, call.EditInventory(), ReadReward(entry["reward"]));
    }
    // Codes that were already claimed or need a newer version don't get here, so they cost no
    // attempt.
    call.server.wrongCodes.Take(call.userId, call.now);
    throw Refusal(PROMO_CODE_NOT_FOUND);
}

}

void AddInventoryCalls(Routes& routes) {
    // All of them keep their answers: nobody pays or gets anything twice.
    using Calls = InventoryCalls<Served>;
    // Registers a call so that its options are the same everywhere except for the right, which is
    // NONE unless given.
    auto add = [&](const auto& row, auto function, Right right = Right::NONE) {
        routes.Add(row, function, {.right = right, .keepsAnswer = true});
    };
    add(Calls::ClaimTrophyRoadReward, ClaimTrophyRoadReward);
    add(Calls::ClaimPassReward, ClaimPassReward);
    add(Calls::ClaimPassEndReward, ClaimPassEndReward);
    add(Calls::RefillPassReward, RefillPassReward);
    add(Calls::SkipPassStepFree, SkipPassStepFree);
    add(Calls::SkipPassStep, SkipPassStep);
    add(Calls::DeletePendingReward, DeletePendingReward);
    // Craft and Scrap bear other names than their calls because CraftTrail and ScrapMaterial are
    // the functions that they call themselves.
    add(Calls::CraftTrail, Craft);
    add(Calls::ClaimPreregistrationReward, ClaimPreregistrationReward);
    add(Calls::DismissNotification, DismissNotification);
    add(Calls::DismissGlobalNotification, DismissGlobalNotification);
    add(Calls::BuyScienceUpgrade, BuyScienceUpgrade);
    // These two hand out things without any price or check of their own, so they ask for the ADMIN
    // right.
    add(Calls::FillCosmetics, FillCosmetics, Right::ADMIN);
    add(Calls::FillMaterials, FillMaterials, Right::ADMIN);
    add(Calls::ScrapMaterial, Scrap);
    add(Calls::BuyMaterialWithScraps, BuyMaterialWithScraps);
    add(Calls::DuplicateReward, DuplicateReward);
    add(Calls::RefillTokens, RefillTokens);
    add(Calls::ClaimAdOffer, ClaimAdOffer);
    add(Calls::ClaimAdsUpdateReward, ClaimAdsUpdateReward);
    add(Calls::UseFreePracticeGhost, UseFreePracticeGhost);
    add(Calls::ClaimFreeStuff, ClaimFreeStuff);
    add(Calls::ClaimPromoCode, ClaimPromoCode);
}

}
