/*
 * Tests what a blueprint costs in total and which materials satisfy one of its requirements. Ids
 * are looked up in shared catalogues, which the fixture fills before a test and empties after it.
 * A requirement sets its type and the one field that goes with it, such as a rarity or an id.
 */
#include <gtest/gtest.h>

#include "src/shared/records/economy/Crafting.h"
#include "tests/shared/RecordingSession.h"

namespace Brastel {

using enum BlueprintMaterialType;

struct CraftingTest : testing::Test {
    CraftingTest() { UseSmallCatalogues(); }
    // Runs even when a failed assertion leaves the test early, so no catalogue is left over for
    // other tests.
    ~CraftingTest() { SetCatalogues({}); }
};

TEST_F(CraftingTest, WeighsABlueprintInCommonMaterials) {
    Blueprint blueprint;
    blueprint.materials = {
        {.type = ANY_MATERIAL, .amount = 3},
        {.type = ANY_MATERIAL_FROM_RARITY, .materialRarity = Rarity::RARE, .amount = 2},
        {.type = ANY_TRAIL_FROM_RARITY, .trailRarity = Rarity::EPIC, .amount = 1}};
    EXPECT_EQ(blueprint.GetMaterialCost(), 2013);
    blueprint.materials = {
        {.type = SPECIFIC_MATERIAL, .materialId = "ruby", .amount = 1},
        {.type = SPECIFIC_MATERIAL, .materialId = "unknown", .amount = 1},
        {.type = SPECIFIC_TRAIL, .trailId = "smoke", .amount = 2},
        {.type = ANY_TRAIL_FROM_CATEGORY, .amount = 1}};
    // An id missing from the catalogue doesn't make the sum fail; the total is 80.
    EXPECT_EQ(blueprint.GetMaterialCost(), 5 + 50 + 25);
}

TEST_F(CraftingTest, AcceptsWhatFitsARequirement) {
    CraftingMaterial dye{.materialId = "red_dye"}, seed{.materialId = "moon_seed"},
        trail{.trailId = "rainbow"};
    BlueprintMaterial rare{.type = ANY_MATERIAL_FROM_RARITY, .materialRarity = Rarity::RARE};
    EXPECT_TRUE(rare.IsValidMaterial(seed));
    EXPECT_FALSE(rare.IsValidMaterial(dye));
    EXPECT_FALSE(rare.IsValidMaterial(trail));
    EXPECT_FALSE(BlueprintMaterial{.type = ANY_MATERIAL}.IsValidMaterial({}));
    // Even a requirement for any material needs an id that the catalogue knows.
    EXPECT_FALSE(BlueprintMaterial{.type = ANY_MATERIAL}.IsValidMaterial({.materialId = "unknown"}));
    EXPECT_FALSE(BlueprintMaterial{.type = ANY_MATERIAL_FROM_CATEGORY}.IsValidMaterial(dye));  // names none
    // The extra parentheses are needed: braces don't shield the comma between the initialisers
    // from the macro.
    EXPECT_TRUE((BlueprintMaterial{.type = ANY_TRAIL_FROM_CATEGORY, .trailCategory = TrailCategory::MAGIC}
                     .IsValidMaterial(trail)));
    EXPECT_TRUE((BlueprintMaterial{.type = SPECIFIC_TRAIL, .trailId = "rainbow"}.IsValidMaterial(trail)));
}

}
