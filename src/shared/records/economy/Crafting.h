// Trails are crafted from blueprints: what each needs, and the materials that fit.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"
#include "src/shared/records/economy/Rarity.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

struct User;
struct UserInventory;

DESCRIBED_ENUM(TrailCategory, BASIC, MAGIC, TECH, NATURAL, SPECIAL)

DESCRIBED_ENUM(MaterialCategory, DYE, GEM, ELECTRONIC, SEED, SOLID, LIQUID)

std::string GetText(TrailCategory category);
std::string GetText(MaterialCategory category);

struct Material {
    std::string id;
    Rarity rarity{};
    MaterialCategory category{};
    bool boxEnabled = false;  // can drop from boxes

    std::string GetName() const;
    std::string GetSprite() const;
};
DESCRIBE(Material, id, rarity, category, boxEnabled)

// What lies in one slot of the crafting screen: a material or a trail.
struct CraftingMaterial {
    std::string materialId, trailId;
};
DESCRIBE(CraftingMaterial, materialId, trailId)

DESCRIBED_ENUM(
    BlueprintMaterialType, ANY_MATERIAL, ANY_MATERIAL_FROM_CATEGORY, ANY_MATERIAL_FROM_RARITY,
    SPECIFIC_MATERIAL, ANY_TRAIL, ANY_TRAIL_FROM_CATEGORY, ANY_TRAIL_FROM_RARITY, SPECIFIC_TRAIL)

// One requirement of a blueprint.
struct BlueprintMaterial {
    BlueprintMaterialType type{};
    // Those that the type names are set.
    std::optional<MaterialCategory> materialCategory;
    std::optional<Rarity> materialRarity;
    std::string materialId;
    std::optional<TrailCategory> trailCategory;
    std::optional<Rarity> trailRarity;
    std::string trailId;
    int amount = 0;

    // Whether what lies in the slot fits; amounts are counted elsewhere.
    bool IsValidMaterial(const CraftingMaterial& slot) const;
    static bool IsSufficientRarity(Rarity rarity, Rarity required) { return rarity >= required; }
    std::optional<Rarity> GetRarity() const;
    std::string GetInfoText() const;
    std::string GetTooltipText() const;
    std::string GetSprite() const;
    Color GetSpriteColor() const;
};
DESCRIBE(
    BlueprintMaterial, type, materialCategory, materialRarity, materialId, trailCategory, trailRarity,
    trailId, amount)

struct Blueprint {
    std::string id;  // also that of the trail
    LocalizedTexts names;
    Rarity rarity{};
    TrailCategory category{};
    bool boxEnabled = false;
    std::vector<BlueprintMaterial> materials;
    std::string requiredAppVersion;

    // What one crafting weighs, in common materials.
    int GetMaterialCost() const;
    // What one crafting teaches, by itself and by what the rarity multiplies it with.
    int GetBaseScienceXp() const;
    float GetScienceXpFactor() const;
};
DESCRIBE(Blueprint, id, names, rarity, category, boxEnabled, materials, requiredAppVersion)

// What crafting and scrapping change. The server does it, and the client repeats it on its copy. Whether it
// can be done was asked before.
int CraftTrail(
    const Blueprint& blueprint, const std::vector<CraftingMaterial>& slots, User& user,
    UserInventory& inventory);  // the science experience that it brought
void ScrapMaterial(const Material& material, int amount, UserInventory& inventory);
int GetScraps(const Material& material, int amount);  // that so many are worth, and cost

// So many of a chosen material are a reward that counts in common ones: rarer materials are worth more.
int GetChosenAmount(int amount, Rarity rarity);

}
