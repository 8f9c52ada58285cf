/*
 * Shows how many of a material the player owns against the limit of its rarity, and lists the
 * materials they know. Both look into the inventory of the session.
 */
#include "src/client/session/economy/MaterialTile.h"

#include "src/client/session/DataController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(MaterialTile)

void MaterialTile::Show(const Material& material) {
    const int* owned = Session().UserInventory->materials.Find(material.id);
    icon->ShowSprite(material.GetSprite());
    // A material without an entry counts as 0. With 12 owned and a limit of 50 it reads 12/50, the
    // second part smaller and in another colour.
    amountLabel->SetText(
        std::to_string(owned ? *owned : 0) + "<color=#B194FF><size=75%>/" +
        std::to_string(Constants::MATERIAL_LIMITS[material.rarity]) + "</size></color>");
    rarityFrame->Show(material.rarity);
}

std::vector<Material> GetKnownMaterials() {
    std::vector<Material> known;
    for (const Material& material : GetCatalogues().materials) {
        // What counts is the entry, not its number.
        if (Session().UserInventory->materials.Has(material.id)) known.push_back(material);
    }
    return known;
}

}
