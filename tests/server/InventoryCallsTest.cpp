// What players claim, craft and buy: each refusal leaves everything as it was, each success books the same as
// the client will.
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "tests/server/PlayersFixture.h"

namespace Brastel {

namespace {

// Ann starts each test with 1000 coins, 100 diamonds and 10 water, and the sums expected below
// count from there. Set changes her inventory directly, to reach a state without the calls that
// lead to it, while Code, Ask and Refuse go through the routes.
class InventoryCalls : public PlayersFixture {
protected:
    InventoryCalls() {
        AddPlayer("ann", [](User&, UserInventory& inventory) {
            inventory.coins = 1000;
            inventory.diamonds = 100;
            inventory.materials = {{"water", 10}};
        });
    }
    UserInventory Inventory() { return Get<UserInventory>("ann"); }
    void Set(const std::function<void(UserInventory&)>& change) { Change<UserInventory>("ann", change); }
    // Compares the whole inventory before and after, so a refusal that has already taken a price
    // or given an item is noticed. It returns the code for the caller to compare; a call that went
    // through gives an empty one.
    std::string Refuse(const std::string& route, const Json& body = Json::Record()) {
        const Json before = ToJson(Inventory());
        std::string code = Code("ann", route, body);
        EXPECT_EQ(ToJson(Inventory()), before) << route;
        return code;
    }
};

Json Chosen(const char* materialId) { return Json::Record({{"chosenMaterialId", materialId}}); }

}

TEST_F(InventoryCalls, BoxesArePaidAndOpened) {
    // The boxes are numbered 0 to 2, so 3 is the first index beyond them.
    EXPECT_EQ(Refuse("shop/buyBox", Json::Record({{"index", 3}})), "INVALID_DATA");
    for (int index : {0, 1, 2}) {
        // Taken anew for each box, because the coins and blueprints of the earlier boxes stay in
        // the inventory.
        const UserInventory before = Inventory();
        const auto reward =
            FromJson<Reward>(Ask("ann", "shop/buyBox", Json::Record({{"index", index}}))["reward"]);
        const UserInventory after = Inventory();
        EXPECT_EQ(after.diamonds, before.diamonds - Constants::SHOP_BOX_PRICES[index]);
        // The index of a box is also the number of its reward type, so the order of that enum and
        // the order of the prices belong together.
        EXPECT_EQ(reward.claimableRewardType, ClaimableRewardType(index));
        ASSERT_EQ(after.pendingRewards.back().id, reward.id) << "it waits until the client has shown it";
        // Blueprints that turn into coins count as well, so both kinds are added up before
        // comparing with the balance.
        int coins = 0;
        for (const RewardItem& item : reward.items) {
            if (item.type == RewardItemType::COINS || item.type == RewardItemType::CONVERTED_COINS)
                coins += item.amount;
            // The comparison works both ways: a material has to be in the catalogue, and an item
            // of another type must not bear the name of one.
            EXPECT_EQ(
                item.type == RewardItemType::MATERIAL, GetCatalogues().FindMaterial(item.subType) != nullptr);
            // The inventory already has the blueprint although the reward is still pending. So the
            // contents are booked when the box is bought, and the pending entry is only there to
            // be shown.
            EXPECT_EQ(item.type == RewardItemType::BLUEPRINT, Contains(after.blueprints, item.subType));
        }
        EXPECT_EQ(after.coins, before.coins + coins);
        // Fills the diamonds up again, so that the next box can be paid whatever this one cost.
        Set([](UserInventory& inventory) { inventory.diamonds = 100; });
    }
    Set([](UserInventory& inventory) { inventory.diamonds = 9; });
    EXPECT_EQ(Refuse("shop/buyBox", Json::Record({{"index", 0}})), "NOT_ENOUGH_DIAMONDS");
}

TEST_F(InventoryCalls, BlueprintsRunOut) {
    Set([](UserInventory& inventory) {
        // With every blueprint owned there is none left to give for the notification, so its
        // reward has to become coins.
        for (const Blueprint& blueprint : GetCatalogues().blueprints)
            inventory.blueprints.push_back(blueprint.id);
        inventory.notifications.push_back(
            {.id = "n",
             .reward =
                 ClaimableReward{.type = ClaimableRewardType::BLUEPRINT_FROM_RARITY, .subType = "EPIC"}});
    });
    const int coins = Inventory().coins;
    const Json answer =
        Ask("ann", "inventory/dismissNotification",
            Json::Record({{"notificationId", "n"}, {"chosenMaterialId", nullptr}}));
    EXPECT_EQ(FromJson<Reward>(answer["reward"]).items.front().type, RewardItemType::CONVERTED_COINS);
    // An EPIC one is worth 200 here, so the 1000 coins become 1200.
    EXPECT_EQ(Inventory().coins, coins + 200);
    // The notification disappears with its reward, so repeating the call finds nothing and can't
    // pay twice.
    EXPECT_EQ(
        Refuse(
            "inventory/dismissNotification",
            Json::Record({{"notificationId", "n"}, {"chosenMaterialId", nullptr}})),
        "NOTIFICATION_NOT_FOUND");
}

TEST_F(InventoryCalls, TrophyRoadPaysOnce) {
    // Taken from the catalogue, so the test goes on working when the road changes. A client names
    // a step by its trophies and version together.
    const TrophyRoadReward& step = GetCatalogues().trophyRoad.rewards.front();
    const Json claim =
        Json::Record({{"trophies", step.trophies}, {"version", step.version}, {"chosenMaterialId", nullptr}});
    EXPECT_EQ(Refuse("inventory/claimTrophyRoadReward", claim), "REWARD_LOCKED");
    // The state of a step is kept under its id. Without an entry it is locked, with "UNLOCKED" it
    // can be claimed, and the claim itself then changes it so that the next one is refused.
    Set([&](UserInventory& inventory) { inventory.trophyRoad.Set(step.GetId(), "UNLOCKED"); });
    EXPECT_TRUE(Ask("ann", "inventory/claimTrophyRoadReward", claim).Find("reward"));
    EXPECT_EQ(Refuse("inventory/claimTrophyRoadReward", claim), "REWARD_ALREADY_CLAIMED");
    // There is no step at 1 trophy, which is a mistake in the request and not a step that is still
    // locked.
    EXPECT_EQ(
        Refuse(
            "inventory/claimTrophyRoadReward",
            Json::Record({{"trophies", 1}, {"version", 1}, {"chosenMaterialId", nullptr}})),
        "INVALID_DATA");
}

TEST_F(InventoryCalls, PassesAreClimbedAndClaimed) {
    const Pass& pass = *GetCatalogues().passes.Find(1);
    auto claim = [](int step, bool paid, const char* chosen = "") {
        return Json::Record({{"season", 1}, {"step", step}, {"paid", paid}, {"chosenMaterialId", chosen}});
    };
    EXPECT_EQ(Refuse("inventory/claimPassReward", claim(0, false)), "INVALID_DATA") << "he has no pass";
    // Gives him the pass for season 1 at step 2. From here on steps up to 2 can be claimed, 3
    // exists but is locked, and 99 isn't in the pass at all, hence the different codes.
    Set([](UserInventory& inventory) { inventory.GetUserPass(1).step = 2; });
    EXPECT_EQ(Refuse("inventory/claimPassReward", claim(3, false)), "REWARD_LOCKED");
    EXPECT_EQ(Refuse("inventory/claimPassReward", claim(99, false)), "INVALID_DATA");
    // The next claims depend on the catalogue: only a choosable material asks for a choice. If the
    // pass changes, this stops the test here instead of letting it fail further down for a reason
    // that is hard to see.
    ASSERT_EQ(pass.steps[2].freeReward.type, ClaimableRewardType::CHOOSABLE_MATERIAL);
    EXPECT_EQ(Refuse("inventory/claimPassReward", claim(2, false, "dark_matter")), "CHOSEN_MATERIAL_LOCKED")
        << "one that he never had";
    EXPECT_EQ(Code("ann", "inventory/claimPassReward", claim(2, false, "water")), "");
    // The 10 that he had at the start plus what the step gives; the refused claim before has added
    // nothing.
    EXPECT_EQ(Inventory().materials.At("water"), 10 + pass.steps[2].freeReward.amount);
    EXPECT_EQ(Refuse("inventory/claimPassReward", claim(2, false, "water")), "REWARD_ALREADY_CLAIMED");

    // A reward can be refilled after it was claimed, and only once.
    const Json refill = Json::Record({{"season", 1}, {"step", 2}});
    EXPECT_EQ(Code("ann", "inventory/refillPassReward", refill), "");
    EXPECT_EQ(Refuse("inventory/refillPassReward", refill), "REWARD_ALREADY_REFILLED");
    ASSERT_EQ(pass.steps[1].freeReward.type, ClaimableRewardType::BOX);
    EXPECT_EQ(Code("ann", "inventory/claimPassReward", claim(1, false)), "");
    // The time for a refill runs from the claim, so step 1 is claimed just before the clock moves.
    // The 121 seconds on top lead past the end of that time.
    Skip(TimeSpan::FromSeconds(Constants::PASS_REWARD_REFILL_DURATION_SECONDS + 121));
    EXPECT_EQ(
        Refuse("inventory/refillPassReward", Json::Record({{"season", 1}, {"step", 1}})), "OFFER_UNAVAILABLE")
        << "too late";

    const Json season = Json::Record({{"season", 1}});
    EXPECT_EQ(Code("ann", "inventory/skipPassStep", season), "");
    EXPECT_EQ(Inventory().GetUserPass(1).step, 3);
    // Still counted from the first 100 diamonds, so the claims and the refill before haven't cost
    // any.
    EXPECT_EQ(Inventory().diamonds, 100 - Constants::SKIP_PASS_STEP_COST);
    EXPECT_EQ(Refuse("inventory/claimPassEndReward", season), "REWARD_LOCKED");
    // At the last step there is nothing left to skip. The end reward is now refused for another
    // reason than above: first the step has to be reached, then the tokens have to suffice.
    Set([&](UserInventory& inventory) { inventory.GetUserPass(1).step = pass.LastStep(); });
    EXPECT_EQ(Refuse("inventory/skipPassStepFree", season), "END_OF_PASS_REACHED");
    EXPECT_EQ(Refuse("inventory/claimPassEndReward", season), "NOT_ENOUGH_TOKENS");
}

TEST_F(InventoryCalls, TrailsAreCraftedAsTheClientDoesIt) {
    const Blueprint& blueprint = *GetCatalogues().FindBlueprint("bubbles");
    Json slots = Json::List();
    // 250 of every material, so that the refusals that follow can't come from a lack of them.
    Set([&](UserInventory& inventory) {
        for (const Material& material : GetCatalogues().materials) inventory.materials.Set(material.id, 250);
    });
    // Fills each need of the blueprint with the first material of the catalogue that fits. The
    // break keeps it at one slot for each need, in the order of the blueprint.
    for (const BlueprintMaterial& need : blueprint.materials) {
        for (const Material& material : GetCatalogues().materials) {
            if (!need.IsValidMaterial({material.id, ""})) continue;
            slots.Add(Json::Record({{"materialId", material.id}, {"trailId", nullptr}}));
            break;
        }
    }
    // A need that no material fits would leave the slots one short, and crafting would then be
    // refused for the wrong reason.
    ASSERT_EQ(slots.GetElements().size(), blueprint.materials.size());
    const Json craft = Json::Record({{"trailId", "bubbles"}, {"materials", slots}});
    // The materials are all there, so only the missing blueprint can be the reason.
    EXPECT_EQ(Refuse("inventory/craftTrail", craft), "ITEM_NOT_OWNED");
    Set([](UserInventory& inventory) { inventory.blueprints = {"bubbles"}; });
    EXPECT_EQ(
        Refuse("inventory/craftTrail", Json::Record({{"trailId", "bubbles"}, {"materials", Json::List()}})),
        "INVALID_MATERIALS");
    // Both are copies from before the call. The shared CraftTrail works on them as a client would,
    // and then the server's inventory has to be equal in every field, not just in those checked
    // one by one below.
    UserInventory own = Inventory();
    User user = Get<User>("ann");
    CraftTrail(blueprint, FromJson<std::vector<CraftingMaterial>>(slots), user, own);
    EXPECT_EQ(Code("ann", "inventory/craftTrail", craft), "");
    EXPECT_EQ(ToJson(Inventory()), ToJson(own));
    // Checks the shared function itself, since the comparison above would also hold if both sides
    // took the same wrong price.
    EXPECT_EQ(own.coins, 1000 - Constants::CRAFTING_COST[blueprint.rarity]);
    EXPECT_EQ(own.trails.At("bubbles"), 1);
    EXPECT_EQ(Get<User>("ann").scienceXp, user.scienceXp);
    // The blueprint is still owned, so the refusal now comes from the materials.
    Set([](UserInventory& inventory) { inventory.materials.Clear(); });
    EXPECT_EQ(Refuse("inventory/craftTrail", craft), "NOT_ENOUGH_MATERIALS");
}

TEST_F(InventoryCalls, ScrapsHaveTheirLimits) {
    // 20 of them, so that the limit on scraps is met while some are still left.
    Set([](UserInventory& inventory) { inventory.materials.Set("dark_matter", 20); });
    auto scrap = [](int amount) { return Json::Record({{"materialId", "dark_matter"}, {"amount", amount}}); };
    EXPECT_EQ(Refuse("inventory/scrapMaterial", scrap(1)), "FEATURE_LOCKED");
    Set([](UserInventory& inventory) { inventory.scienceUpgrades = {ScienceUpgradeType::SCRAPS}; });
    EXPECT_EQ(Refuse("inventory/scrapMaterial", scrap(0)), "INVALID_DATA");
    // One more than the 20 that he has.
    EXPECT_EQ(Refuse("inventory/scrapMaterial", scrap(21)), "NOT_ENOUGH_MATERIALS");
    EXPECT_EQ(Code("ann", "inventory/scrapMaterial", scrap(15)), "");
    // Each gives 10 scraps, so 15 make 150. Five are left, and yet the next one is refused: here
    // the limit decides and not the stock.
    EXPECT_EQ(Inventory().scraps, 150);
    EXPECT_EQ(Refuse("inventory/scrapMaterial", scrap(1)), "SCRAP_LIMIT_REACHED");
    // He never had a ruby, and scraps don't buy a material that is still unknown to the player.
    // The 150 scraps aren't the reason.
    EXPECT_EQ(
        Refuse("inventory/buyMaterialWithScraps", Json::Record({{"materialId", "ruby"}, {"amount", 1}})),
        "CHOSEN_MATERIAL_LOCKED");
    // Buying takes the same two fields as scrapping, so the helper serves both. Two cost 20
    // scraps, which leaves 130, and the stock is 20 - 15 + 2 = 7.
    EXPECT_EQ(Code("ann", "inventory/buyMaterialWithScraps", scrap(2)), "");
    EXPECT_EQ(Inventory().scraps, 130);
    EXPECT_EQ(Inventory().materials.At("dark_matter"), 7);
}

TEST_F(InventoryCalls, OffersAreBoughtOnceAndOnlyWhenSeen) {
    Set([&](UserInventory& inventory) {
        inventory.dailyOffers = {
            {.reward = {.type = ClaimableRewardType::MATERIAL, .subType = "water", .amount = 30},
             .price = 90}};
        inventory.skinOffers = {
            {.reward = {.type = ClaimableRewardType::SKIN, .subType = "cat", .amount = 1}, .price = 50}};
        // The offers last for three more hours by the server's clock, so they aren't replaced
        // before they are bought.
        inventory.nextDailyOfferRefreshDate = inventory.nextSkinOfferRefreshDate =
            server.clock.Now() + TimeSpan::FromHours(3);
    });
    // The client names the refresh date along with the index, which tells the server which set of
    // offers it has seen. With a date that is 24 hours off, index 0 would mean an offer of another
    // day, so it is refused.
    auto buy = [&](int index, TimeSpan wrong = {}) {
        return Json::Record(
            {{"index", index}, {"refreshDate", ToJson(Inventory().nextDailyOfferRefreshDate + wrong)}});
    };
    EXPECT_EQ(Refuse("shop/buyDailyOffer", buy(0, TimeSpan::FromHours(24))), "OFFER_INACTIVE");
    EXPECT_EQ(Refuse("shop/buyDailyOffer", buy(1)), "OFFER_NOT_FOUND");
    EXPECT_EQ(Code("ann", "shop/buyDailyOffer", buy(0)), "");
    // 1000 - 90 coins, and the water grows from 10 to 40.
    EXPECT_EQ(Inventory().coins, 910) << "materials cost coins";
    EXPECT_EQ(Inventory().materials.At("water"), 40);
    EXPECT_EQ(Refuse("shop/buyDailyOffer", buy(0)), "OFFER_ALREADY_CLAIMED");
    // buy sends the date of the daily offers here too. That works because both dates were set to
    // the same moment above.
    EXPECT_EQ(Code("ann", "shop/buySkinOffer", buy(0)), "");
    // Skins cost diamonds, so 50 of the 100 are left and the coins aren't touched.
    EXPECT_EQ(Inventory().diamonds, 50);
    EXPECT_EQ(Refuse("shop/buySkinOffer", buy(0)), "OFFER_ALREADY_CLAIMED");
    EXPECT_EQ(Refuse("shop/buyStarSkin", Json::Record({{"skin", "cat"}})), "OFFER_NOT_FOUND");
    EXPECT_EQ(Refuse("shop/buyOffer", Json::Record({{"offerId", "nothing"}})), "OFFER_NOT_FOUND");
    EXPECT_EQ(Code("ann", "shop/buyOffer", Json::Record({{"offerId", "starter"}})), "");
    EXPECT_EQ(Refuse("shop/buyOffer", Json::Record({{"offerId", "starter"}})), "OFFER_ALREADY_CLAIMED");
}

TEST_F(InventoryCalls, CodesAndGiftsWorkOnce) {
    // Blanks around the code and the case of its letters don't count, so " welcome " and "WELCOME"
    // are the same code and the second is a repetition.
    EXPECT_EQ(Code("ann", "inventory/claimPromoCode", Json::Record({{"code", " welcome "}})), "");
    EXPECT_EQ(
        Refuse("inventory/claimPromoCode", Json::Record({{"code", "WELCOME"}})),
        "PROMO_CODE_ALREADY_CLAIMED");
    EXPECT_EQ(Refuse("inventory/claimPromoCode", Json::Record({{"code", "guess"}})), "PROMO_CODE_NOT_FOUND");
    EXPECT_EQ(Code("ann", "inventory/claimFreeStuff", Json::Record({{"code", "twitch"}})), "");
    EXPECT_EQ(
        Refuse("inventory/claimFreeStuff", Json::Record({{"code", "twitch"}})), "REWARD_ALREADY_CLAIMED");
    // Ann has met none of the conditions for what follows, so each call has to be refused, and
    // Refuse makes sure that nothing is given along the way.
    EXPECT_EQ(Refuse("inventory/claimAdOffer", Chosen("water")), "OFFER_UNAVAILABLE");
    EXPECT_EQ(Refuse("inventory/useFreePracticeGhost"), "NO_FREE_PRACTICE_GHOST");
    EXPECT_EQ(Refuse("inventory/refillTokens"), "OFFER_UNAVAILABLE");
    EXPECT_EQ(
        Refuse("inventory/claimPreregistrationReward", Json::Record({{"skin", "cat"}})), "REWARD_LOCKED");
    EXPECT_EQ(Refuse("inventory/buyScienceUpgrade", Json::Record({{"type", "SCRAPS"}})), "FEATURE_LOCKED");
}

TEST_F(InventoryCalls, RewardsAreDoubledOnceADay) {
    // Written straight into the pending rewards, so the 7 water and 5 coins have not been added to
    // the inventory itself.
    Set([](UserInventory& inventory) {
        inventory.pendingRewards = {
            {.id = "box",
             .claimableRewardType = ClaimableRewardType::BOX,
             .items = {{RewardItemType::MATERIAL, "water", 7}, {RewardItemType::COINS, "", 5}}},
            {.id = "other", .claimableRewardType = ClaimableRewardType::BOX}};
    });
    EXPECT_EQ(Code("ann", "inventory/duplicateReward", Json::Record({{"rewardId", "box"}})), "");
    // Only the second helping is booked, 10 + 7 = 17, since the first counts as given already. The
    // pending entry shows the whole of it, 14.
    EXPECT_EQ(Inventory().materials.At("water"), 17);
    EXPECT_EQ(Inventory().pendingRewards[0].items[0].amount, 14);
    EXPECT_EQ(
        Refuse("inventory/duplicateReward", Json::Record({{"rewardId", "box"}})), "OFFER_ALREADY_CLAIMED");
    // This reward was never doubled itself, but the one for the day has been used, so the code
    // differs from the one for repeating the same reward.
    EXPECT_EQ(
        Refuse("inventory/duplicateReward", Json::Record({{"rewardId", "other"}})), "OFFER_UNAVAILABLE");
    // Deleting twice succeeds twice, so a client that missed the first answer can simply ask
    // again.
    EXPECT_EQ(Code("ann", "inventory/deletePendingReward", Json::Record({{"rewardId", "other"}})), "");
    EXPECT_EQ(Code("ann", "inventory/deletePendingReward", Json::Record({{"rewardId", "other"}})), "")
        << "gone is gone";
}

}
