/*
 * Lists the catalogue's blueprints that are enabled for boxes, have the wanted rarity and are not
 * yet in the player's inventory. The ids keep the catalogue's order.
 */
#include "src/shared/records/economy/BoxBlueprints.h"

#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

std::vector<std::string> GetBlueprintsInBoxes(const UserInventory& inventory, Rarity rarity) {
    std::vector<std::string> ids;
    for (const Blueprint& blueprint : GetCatalogues().blueprints) {
        const bool fits = blueprint.boxEnabled && blueprint.rarity == rarity;
        if (fits && !Contains(inventory.blueprints, blueprint.id)) ids.push_back(blueprint.id);
    }
    return ids;
}

// A name that is no rarity gives an empty list, just as when nothing is left to find.
std::vector<std::string> GetBlueprintsInBoxes(const UserInventory& inventory, std::string_view rarityName) {
    Rarity rarity{};
    return TryParseEnum(rarityName, rarity) ? GetBlueprintsInBoxes(inventory, rarity)
                                            : std::vector<std::string>();
}

}
