/*
 * Matches crafting slots against a blueprint's requirements, describes those requirements for the
 * screen, and applies crafting and scrapping to the player's records. Rarity ties the parts
 * together: GetRarity feeds the material cost, the cost feeds the science experience, and
 * CraftTrail pays that out. Neither CraftTrail nor ScrapMaterial checks fit or stock, so callers
 * do that first, with IsValidMaterial for the fit.
 */
#include "src/shared/records/economy/Crafting.h"

#include <algorithm>
#include <cmath>

#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

using enum BlueprintMaterialType;

std::string GetText(TrailCategory category) {
    return Localization::Get("trail_category_" + LowerCaseName(category));
}
std::string GetText(MaterialCategory category) {
    return Localization::Get("material_category_" + LowerCaseName(category));
}

std::string Material::GetName() const { return Localization::Get("material_" + id); }
std::string Material::GetSprite() const { return UiSprite("materials", id); }

bool BlueprintMaterial::IsValidMaterial(const CraftingMaterial& slot) const {
    const Material* material = GetCatalogues().FindMaterial(slot.materialId);
    const Blueprint* trail = GetCatalogues().FindBlueprint(slot.trailId);
    switch (type) {
        case ANY_MATERIAL:
            return material;
        case ANY_MATERIAL_FROM_CATEGORY:
            // An optional without a value equals no category, so a requirement that lacks its
            // category accepts nothing.
            return material && materialCategory == material->category;
        case ANY_MATERIAL_FROM_RARITY:
            // The rarity is a minimum: rarer materials fit too. The optional is tested first
            // because reading an empty one is undefined.
            return material && materialRarity && IsSufficientRarity(material->rarity, *materialRarity);
        case SPECIFIC_MATERIAL:
            // Compares ids alone, without asking the catalogue.
            return slot.materialId == materialId;
        case ANY_TRAIL:
            return trail;
        case ANY_TRAIL_FROM_CATEGORY:
            return trail && trailCategory == trail->category;
        case ANY_TRAIL_FROM_RARITY:
            return trail && trailRarity && IsSufficientRarity(trail->rarity, *trailRarity);
        case SPECIFIC_TRAIL:
            return slot.trailId == trailId;
    }
    return false;
}

// No value means that the requirement sets no rarity, or that its specific item is not in the
// catalogue. GetMaterialCost has to tell these two apart.
std::optional<Rarity> BlueprintMaterial::GetRarity() const {
    if (type == ANY_MATERIAL_FROM_RARITY) return materialRarity;
    if (type == ANY_TRAIL_FROM_RARITY) return trailRarity;
    if (type == SPECIFIC_MATERIAL) {
        if (const Material* material = GetCatalogues().FindMaterial(materialId)) return material->rarity;
    }
    if (type == SPECIFIC_TRAIL) {
        if (const Blueprint* trail = GetCatalogues().FindBlueprint(trailId)) return trail->rarity;
    }
    return std::nullopt;
}

std::string BlueprintMaterial::GetInfoText() const {
    if (type == ANY_MATERIAL_FROM_CATEGORY && materialCategory) return GetText(*materialCategory);
    if (type == ANY_TRAIL_FROM_CATEGORY && trailCategory) return GetText(*trailCategory);
    if (type == ANY_MATERIAL_FROM_RARITY && materialRarity) return GetText(*materialRarity);
    if (type == ANY_TRAIL_FROM_RARITY && trailRarity) return GetText(*trailRarity);
    return "";
}

std::string BlueprintMaterial::GetTooltipText() const {
    switch (type) {
        case ANY_MATERIAL:
            return Localization::Get("blueprint_material_any_material");
        case ANY_TRAIL:
            return Localization::Get("blueprint_material_any_trail");
        case ANY_MATERIAL_FROM_RARITY:
            return materialRarity ? GetMaterialText(*materialRarity) : "";
        case ANY_TRAIL_FROM_RARITY:
            return trailRarity ? GetTrailText(*trailRarity) : "";
        case SPECIFIC_MATERIAL: {
            const Material* material = GetCatalogues().FindMaterial(materialId);
            return material ? material->GetName() : "";
        }
        case SPECIFIC_TRAIL: {
            const Blueprint* trail = GetCatalogues().FindBlueprint(trailId);
            return trail ? Localization::Get(trail->names) : "";
        }
        // Only the two category types come here, and their info text is the category's name.
        default:
            return GetInfoText();
    }
}

std::string BlueprintMaterial::GetSprite() const {
    switch (type) {
        case ANY_MATERIAL:
        case ANY_MATERIAL_FROM_CATEGORY:
        case ANY_MATERIAL_FROM_RARITY:
            return UiSprite("rewards", "generic_material");
        case ANY_TRAIL:
        case ANY_TRAIL_FROM_CATEGORY:
        case ANY_TRAIL_FROM_RARITY:
            return UiSprite("rewards", "generic_trail");
        case SPECIFIC_MATERIAL:
            return UiSprite("materials", materialId);
        case SPECIFIC_TRAIL:
            // A specific trail has no sprite here, so callers must handle the empty text.
            break;
    }
    return "";
}

Color BlueprintMaterial::GetSpriteColor() const {
    // Goes with GetSprite: the types that share a generic icon take the palette's colour.
    if (type == SPECIFIC_MATERIAL || type == SPECIFIC_TRAIL) return Color::White();
    return PaletteColor("genericMaterialIconColor");
}

int Blueprint::GetMaterialCost() const {
    float cost = 0;
    for (const BlueprintMaterial& requirement : materials) {
        bool isSpecific = requirement.type == SPECIFIC_MATERIAL || requirement.type == SPECIFIC_TRAIL;
        std::optional<Rarity> rarity = requirement.GetRarity();
        if (isSpecific && !rarity) continue;  // not in the catalogue
        // A requirement for anything, or for a category, can be met with common items, so it is
        // counted as common.
        Rarity counted = rarity.value_or(Rarity::COMMON);
        // Relies on the order of BlueprintMaterialType: material types come first and
        // SPECIFIC_MATERIAL is the last of them. A new type has to be inserted on the proper side.
        bool isMaterial = requirement.type <= SPECIFIC_MATERIAL;
        // A low drop rate makes a material weigh more: 3 of one with a rate of 0.2 count as 15.
        // Trails have a fixed reference cost for each rarity instead.
        cost += isMaterial ? requirement.amount / Constants::MATERIAL_DROP_RATES[counted]
                           : float(Constants::REFERENCE_TRAIL_MATERIAL_COSTS[counted] * requirement.amount);
    }
    // Fractions are dropped only after adding up: 2.5 and 2.5 make 5, not 4.
    return int(cost);
}

int Blueprint::GetBaseScienceXp() const {
    // Rounds up to a multiple of 5: a product of 12 gives 2.4, then 3, and so 15.
    return 5 * int(std::ceil(float(GetMaterialCost()) * Constants::SCIENCE_XP_PER_MATERIAL / 5));
}

float Blueprint::GetScienceXpFactor() const { return Constants::SCIENCE_XP_BONUS[rarity] * 2; }

int CraftTrail(
    const Blueprint& blueprint, const std::vector<CraftingMaterial>& slots, User& user,
    UserInventory& inventory) {
    // The base is already rounded before the factor applies, and the result is rounded up again:
    // 15 times 1.5 is 22.5, which gives 23.
    int xp = int(std::ceil(float(blueprint.GetBaseScienceXp()) * blueprint.GetScienceXpFactor()));
    // One doubler doubles one point of experience. With 30 points and 12 doublers, all 12 are used
    // and 42 points result; with 50 doublers, 30 are used and 60 result.
    const int doubled = std::clamp(inventory.scienceXpDoublers, 0, xp);
    inventory.scienceXpDoublers -= doubled;
    xp += doubled;
    // AddScienceXp receives the doubled amount and returns the points to add. What goes beyond the
    // cap is lost.
    inventory.sciencePoints =
        std::min(inventory.sciencePoints + user.AddScienceXp(xp), Constants::SCIENCE_POINTS_CAP);
    inventory.coins -= Constants::CRAFTING_COST[blueprint.rarity];
    // Slot n pays for requirement n, so the slots must be in the blueprint's order. The second
    // bound keeps surplus slots from reading past the requirements.
    for (size_t n = 0; n < slots.size() && n < blueprint.materials.size(); ++n) {
        const CraftingMaterial& slot = slots[n];
        // An empty material id marks the slot as holding a trail.
        int& count =
            slot.materialId.empty() ? inventory.trails[slot.trailId] : inventory.materials[slot.materialId];
        // Takes the amount that the blueprint asks for; a slot carries none of its own.
        count -= blueprint.materials[n].amount;
    }
    ++inventory.trails[blueprint.id];
    ++inventory.craftingCounts[blueprint.rarity][blueprint.category];
    return xp;
}

int GetScraps(const Material& material, int amount) {
    // The inverse of GetChosenAmount, apart from rounding: 2 of a material with a rate of 0.2 are
    // worth 10 scraps.
    return int(std::ceil(float(amount) / Constants::MATERIAL_DROP_RATES[material.rarity]));
}

// In single precision 0.2 of 10 are 2, and not a little more.
int GetChosenAmount(int amount, Rarity rarity) {
    // Rounding up keeps a positive amount from becoming nothing: 1 at a rate of 0.2 still gives 1.
    return int(std::ceil(float(amount) * Constants::MATERIAL_DROP_RATES[rarity]));
}

// The balance, the lifetime total and the amount counted towards the limit grow by the same
// number. The limit itself is not checked here.
void ScrapMaterial(const Material& material, int amount, UserInventory& inventory) {
    const int scraps = GetScraps(material, amount);
    inventory.materials[material.id] -= amount;
    inventory.scraps += scraps;
    inventory.totalScrapCount += scraps;
    inventory.scrapLimitCurrentAmount += scraps;
}

}
