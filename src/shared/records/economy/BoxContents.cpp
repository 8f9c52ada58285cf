/*
 * Tells whether a box-enabled blueprint of a rarity is still absent from the inventory, stopping
 * at the first match. The conditions equal those of GetBlueprintsInBoxes and must change together.
 */
#include "src/shared/records/economy/BoxContents.h"

#include <algorithm>

#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

bool CanFindBlueprint(Rarity rarity, const UserInventory& inventory) {
    return std::ranges::any_of(GetCatalogues().blueprints, [&](const Blueprint& blueprint) {
        return blueprint.rarity == rarity && blueprint.boxEnabled &&
               !Contains(inventory.blueprints, blueprint.id);
    });
}

}
