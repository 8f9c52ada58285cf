// The client repeats on its copy of the inventory what the backend has done.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/players/UserInventory.h"
#include "tests/shared/RecordingSession.h"

namespace Brastel {

using testing::ElementsAre;
using testing::IsEmpty;

// The session records alerts and events in lists, so a test can check not only the inventory but
// also what was announced.
struct InventoryTest : testing::Test {
    InventoryTest() { UseSmallCatalogues(); }
    ~InventoryTest() { SetCatalogues({}); }

    UserInventory inventory;
    RecordingSession session;
};

TEST_F(InventoryTest, AppliesARewardOnce) {
    // Owned already, so the robot in the reward must neither appear twice nor raise an alert.
    inventory.skins = {"robot"};
    Reward reward{
        .id = "r",
        .items = {
            {RewardItemType::CONVERTED_COINS, "", 30},
            {RewardItemType::SKIN, "robot", 1},
            {RewardItemType::SKIN, "elf", 1},
            {RewardItemType::TOKENS, "", 65},
            {RewardItemType::FEATURE, "CLUBS", 1},
            {RewardItemType::FEATURE, "TIME_TRAVEL", 1},
            {RewardItemType::SUPPORTER_POINTS, "", 5}}};
    inventory.AddReward(reward, session);
    // The id is already known by now, so the second call changes nothing: 30 coins, not 60.
    inventory.AddReward(reward, session);
    EXPECT_EQ(inventory.coins, 30);
    EXPECT_THAT(inventory.skins, ElementsAre("robot", "elf"));
    EXPECT_THAT(inventory.features, ElementsAre(Feature::CLUBS));
    EXPECT_THAT(session.alerts, ElementsAre("skins_elf!"));
    EXPECT_EQ(inventory.pendingRewards.size(), 1u);
    // Two steps of 20 and 30 tokens; the pass ends there.
    EXPECT_EQ(inventory.GetUserPass(12).step, 2);
    // 65 tokens less the 20 and 30 for the two steps leave 15.
    EXPECT_EQ(inventory.GetUserPass(12).tokens, 15);
}

TEST_F(InventoryTest, TurnsTooManyMaterialsIntoCoins) {
    inventory.materials["red_dye"] = 490;
    inventory.AddMaterial("red_dye", 30, session);
    // 490 + 30 is 20 over the limit of 500, and the surplus is paid at 2 coins apiece.
    EXPECT_EQ(inventory.materials.At("red_dye"), 500);
    EXPECT_EQ(inventory.coins, 40);
    inventory.AddMaterial("moon_seed", 300, session);
    // The limit here is 250: 50 too many add 100 coins to the 40.
    EXPECT_EQ(inventory.materials.At("moon_seed"), 250);
    EXPECT_EQ(inventory.coins, 140);
    inventory.AddMaterial("unknown", 501, session);  // counts as common
    EXPECT_EQ(inventory.coins, 142);
    // No alert for the dye, which the player already had.
    EXPECT_THAT(session.alerts, ElementsAre("materials_moon_seed!", "materials_unknown!"));
}

TEST_F(InventoryTest, UnlocksTheTrophyRoad) {
    inventory.trophyRoad["900_2"] = "CLAIMED";
    inventory.UpdateTrophyRoad(499, session);
    // 499 is one short of the first reward, so only the entry made above exists.
    EXPECT_EQ(inventory.trophyRoad.Count(), 1u);
    inventory.UpdateTrophyRoad(1000, session);
    // Repeated with the same trophies, this must not alert again or undo anything.
    inventory.UpdateTrophyRoad(1000, session);
    EXPECT_EQ(inventory.GetTrophyRoadState("500_1"), TrophyRoadRewardState::UNLOCKED);
    // Goes straight to claimed and without an alert, unlike 500_1, which waits for the player.
    EXPECT_EQ(inventory.GetTrophyRoadState("600_1"), TrophyRoadRewardState::CLAIMED);
    EXPECT_EQ(inventory.GetTrophyRoadState("900_2"), TrophyRoadRewardState::CLAIMED);
    EXPECT_EQ(inventory.GetTrophyRoadState("7_7"), TrophyRoadRewardState::LOCKED);
    EXPECT_THAT(inventory.features, ElementsAre(Feature::CLUBS));
    EXPECT_THAT(session.alerts, ElementsAre("trophyRoadRewards_500_1"));
}

TEST_F(InventoryTest, TakesOverTheResultOfARace) {
    // The result below brings no offer, so this one must survive.
    inventory.adOffer = AdOffer{.claimed = true};
    inventory.GetUserPass(12).step = 1;
    RacePlayerResult result;
    result.tokenDoublers = 7;
    result.trophyRoadRewardsUnlocked = {"500_1"};
    result.rewards = {{.id = "r", .items = {{RewardItemType::DIAMONDS, "", 3}}}};
    result.userPass.season = 12;
    result.userPass.step = 2;
    result.userPass.tokens = 4;
    // 50 hours count as 2 whole days in the events.
    result.userPass.creationDate = session.Now() - TimeSpan::FromHours(50);
    inventory.ProcessRaceResult(result, session);
    EXPECT_EQ(inventory.tokenDoublers, 7);
    EXPECT_EQ(inventory.diamonds, 3);
    EXPECT_EQ(inventory.GetUserPass(12).tokens, 4);
    EXPECT_TRUE(inventory.adOffer->claimed);
    EXPECT_THAT(
        session.events,
        ElementsAre("unlock_pass_step season=12 step=2 days=2", "complete_pass season=12 days=2"));
    // The step is no longer higher than the stored one, so neither event is sent a second time.
    inventory.ProcessRaceResult(result, session);  // no step further
    EXPECT_EQ(session.events.size(), 2u);
}

TEST_F(InventoryTest, ListsWhatAPassStillHolds) {
    const Pass& pass = *GetCatalogues().passes.Find(12);
    UserPass userPass;
    userPass.season = 12;
    userPass.tokens = 650;
    userPass.freeStepsClaimed = {0, 2};
    userPass.paidStepsClaimed = {1};
    // Rewards for tokens beyond the last step are listed by their kind, the others by their id.
    auto names = [&](int step) {
        std::vector<std::string> names;
        for (const ClaimablePassReward& reward : userPass.GetUnclaimedRewards(pass, step)) {
            names.push_back(reward.type == ClaimablePassRewardType::END ? "end" : reward.reward.id);
        }
        return names;
    };
    // Free step 0 and paid step 1 are claimed, which leaves the paid reward of step 0 and the free
    // one of step 1.
    EXPECT_THAT(names(1), ElementsAre("p0", "f1"));
    // Only at the last step do the surplus tokens count; 650 are good for two end rewards.
    EXPECT_THAT(names(2), ElementsAre("p0", "f1", "p2", "end", "end"));
    EXPECT_EQ(names(99), names(2));  // a step that the catalogue no longer has
    EXPECT_THAT(names(-1), IsEmpty());
}

TEST_F(InventoryTest, KnowsThePassesOfPastSeasons) {
    // Asking for a season's pass creates it if there is none.
    for (int season : {9, 10, 11, 12}) inventory.GetUserPass(season);
    EXPECT_EQ(inventory.GetPastPasses(12).size(), 3u);
    // Season 11 has just ended, and the catalogue has no pass for season 9.
    auto toClaim = inventory.GetPassesThatNeedToBeClaimed(12);
    ASSERT_EQ(toClaim.size(), 1u);
    EXPECT_EQ(toClaim[0].season, 10);
    auto purchasable = inventory.GetPurchasablePasses(12);
    ASSERT_EQ(purchasable.size(), 2u);
    EXPECT_EQ(purchasable[1]->season, 10);
}

TEST_F(InventoryTest, RefillsRaceTokens) {
    UserPass pass;
    pass.tokensAvailable = 150;
    // Returns the tokens together with the hours by which the time of the last refill has moved.
    auto after = [&](double hours) {
        auto [tokens, since] = pass.GetTokensAvailable(pass.tokensUpdateDate + TimeSpan::FromHours(hours));
        return std::pair(tokens, (since - pass.tokensUpdateDate).TotalHours());
    };
    EXPECT_EQ(after(1.99), std::pair(150, 0.0));
    // Two full periods of 2 hours bring 20 tokens each. The date moves by 4 hours, not 5, so the
    // hour already waited isn't lost.
    EXPECT_EQ(after(5), std::pair(190, 4.0));
    // Three periods would make 210, so the count stops at 200 and the date at the moment it was
    // full.
    EXPECT_EQ(after(30), std::pair(200, 6.0));
    // The date follows the clock back without a change in tokens; otherwise the next refill would
    // be two days further off.
    EXPECT_EQ(after(-48), std::pair(150, -48.0)) << "the clock was set back";
}

TEST_F(InventoryTest, ResetsTheScrapLimitAtItsTimeOfDay) {
    DateTime noon = DateTime::Of(2024, 3, 5, 12);
    inventory.scrapLimitCurrentAmount = 80;
    inventory.nextScrapLimitRefreshDate = noon;
    // At exactly the refresh time the limit still stands; only a later time resets it.
    inventory.UpdateScrapLimit(noon);
    EXPECT_EQ(inventory.scrapLimitCurrentAmount, 80);
    inventory.UpdateScrapLimit(DateTime::Of(2024, 3, 8, 11));
    EXPECT_EQ(inventory.scrapLimitCurrentAmount, 0);
    // Three days are made up for in one go. At 11 o'clock that day's noon is still ahead, so it is
    // the next date, not the noon after.
    EXPECT_EQ(inventory.nextScrapLimitRefreshDate, DateTime::Of(2024, 3, 8, 12));
}

TEST_F(InventoryTest, KeepsThePlacesOfOffersThatOnlyANewerServerKnows) {
    const Json newer = Json::Parse(R"({"dailyOffers": [
        {"reward": {"type": "JETPACK", "amount": 1}, "price": 5},
        {"reward": {"type": "COINS", "amount": 150}, "price": 15}]})");
    // The strict reader refuses the whole inventory because of one type it doesn't know.
    EXPECT_THROW(FromJson<UserInventory>(newer), JsonError);
    inventory = FromNewerJson<UserInventory>(newer);
    ASSERT_EQ(inventory.dailyOffers.size(), 2u);
    // The unknown offer becomes an empty one that counts as claimed, so it can't be taken, while
    // the coins keep index 1.
    EXPECT_EQ(inventory.dailyOffers[0].reward.amount, 0);
    EXPECT_TRUE(inventory.dailyOffers[0].claimed);
    EXPECT_EQ(inventory.dailyOffers[1].reward.amount, 150);
}

}
