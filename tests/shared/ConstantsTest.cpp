/*
 * Checks the lookups that turn trophies, Elo, levels, leagues and ids into names, amounts and
 * paths, mostly at the edges of their ranges and with names they don't know. The league tests also
 * pass in the current league, because the answer depends on it. The materials test fills the
 * shared catalogues before its first lookup and empties them at the end, and the path test keeps a
 * Runtime alive while it asks.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/object/Runtime.h"
#include "src/shared/records/Constants.h"
#include "tests/shared/RecordingSession.h"

namespace Brastel::Constants {

TEST(Constants, LeaguesOfTrophiesAndRatings) {
    EXPECT_EQ(GetLeagueFromTrophies(-5), "training");
    EXPECT_EQ(GetLeagueFromTrophies(499), "training");
    EXPECT_EQ(GetLeagueFromTrophies(500), "bronze_3");
    EXPECT_EQ(GetLeagueFromTrophies(25000), "professional");
    EXPECT_EQ(GetLeagueFromTrophiesAndCurrentLeague(2560, "gold_1"), "gold_1");
    EXPECT_EQ(GetLeagueFromTrophiesAndCurrentLeague(2549, "gold_1"), "gold_2");
    // By trophies alone 2560 is gold_2, as the unknown league below shows. Someone coming from
    // above stops at gold_1, which tolerates a small shortfall: 2560 still holds it, 2549 doesn't.
    EXPECT_EQ(GetLeagueFromTrophiesAndCurrentLeague(2560, "diamond_1"), "gold_1");
    EXPECT_EQ(GetLeagueFromTrophiesAndCurrentLeague(2560, "cheese_1"), "gold_2");
    EXPECT_EQ(GetLeagueFromTrophiesAndCurrentLeague(2600, "bronze_1"), "gold_1");

    std::vector<int> steps{0, 100, 200};
    EXPECT_EQ(GetLeagueNumFromElo(50, steps), 1);
    EXPECT_EQ(GetLeagueNumFromElo(250, steps), 3);
    // 150 alone would be league 2, but whoever is already in league 3 keeps it. Leagues count from
    // 1.
    EXPECT_EQ(GetLeagueFromEloAndCurrentLeague(150, 3, steps), 3);
    EXPECT_EQ(GetLeagueFromEloAndCurrentLeague(-1, 3, steps), 1);
    EXPECT_EQ(GetLeagueFromEloAndCurrentLeague(250, 9, steps), 3);  // more leagues than steps
    EXPECT_EQ(GetLeagueNumFromElo(250, {}), 1);
}

TEST(Constants, LevelsAndNames) {
    EXPECT_EQ(GetNextLevelXp(1), 50);
    EXPECT_EQ(GetNextLevelXp(96), 1000);
    EXPECT_EQ(GetNextScienceLevelXp(12), 1000);
    EXPECT_TRUE(CheckDisplayNameCharacters("Ada_1 rocks!"));
    // The line break at the end matters: patterns that end in $ often let one pass.
    for (std::string bad : {"", "Ad\u00e9", "a.b", "Ada\n"})
        EXPECT_FALSE(CheckClubNameCharacters(bad)) << bad;
}

TEST(Constants, MaterialsAmongClubMembers) {
    UseSmallCatalogues();
    EXPECT_EQ(GetMaterialRequestBaseAmount("master_2"), 90);
    EXPECT_EQ(GetMaterialRequestBaseAmount("cheese_1"), 80);
    EXPECT_EQ(GetMaterialDonationLimit("professional"), 400);
    const std::vector<std::string> leagues{"training",  "bronze_1", "silver_1",      "gold_1",
                                           "diamond_1", "master_1", "grandmaster_1", "professional"};
    // Both rows run parallel to leagues: at n = 3, gold_1 gives 7 rubies or 4 moon seeds.
    const int rare[] = {2, 4, 5, 7, 8, 10, 12, 16}, epic[] = {1, 2, 3, 4, 4, 5, 6, 8};
    for (int n = 0; n < 8; ++n) {
        EXPECT_EQ(GetMaterialDonationAmount(leagues[n], "ruby"), rare[n]);
        EXPECT_EQ(GetMaterialDonationAmount(leagues[n], "moon_seed"), epic[n]);
    }
    EXPECT_EQ(GetMaterialDonationAmount("training", "unknown"), 8);
    for (int n = 0; n <= 500; ++n) {
        ASSERT_EQ(GetMaterialDonationLimitIncrease(n, "ruby"), 5 * n);
        ASSERT_EQ(GetMaterialDonationLimitIncrease(n, "moon_seed"), 10 * n);
        ASSERT_EQ(GetMaterialDonationLimitIncrease(n, "red_dye"), n);
    }
    // The catalogues outlive this test, so they are emptied for those that follow.
    SetCatalogues({});
}

TEST(Constants, IdsOfOthersLeadNowhereElse) {
    Runtime runtime;  // which the content belongs to
    EXPECT_THAT(GetLevelThumbnailCachePath("l-1_a", 3), testing::EndsWith("/levels/downloaded/l-1_a-3.png"));
    // An id that could lead out of the cache folder yields an empty path, not a shortened one.
    EXPECT_EQ(GetLevelThumbnailCachePath("../../x", 3), "");
    EXPECT_EQ(GetRankedLevelPackIconCachePath("a.b"), "");
    EXPECT_EQ(GetRankedLevelPackIconCachePath(""), "");
    // In the address the id is escaped instead: / and ? become %2F and %3F, so it remains a single
    // segment and can't start a query.
    EXPECT_THAT(GetLevelThumbnailUrl("../a?b", 3), testing::EndsWith("levels/..%2Fa%3Fb-3.png"));
}

}
