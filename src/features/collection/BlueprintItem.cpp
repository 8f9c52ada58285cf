/*
 * Fills the two kinds of trail items in the collection: those whose blueprint the player has,
 * which open the crafting dialog, and locked ones, which only explain how to unlock them.
 * Initialize keeps what the later clicks need. A BlueprintItem must sit below a CollectionPanel,
 * from which it reads the selected trail.
 */
#include "src/features/collection/BlueprintItem.h"

#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/collection/CollectionPanel.h"
#include "src/features/collection/CraftingUI.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(BlueprintItem)
REGISTER_COMPONENT(LockedBlueprintItem)

int GetOwnedTrails(const std::string& id) {
    // The default trail is answered without the inventory; any other without an entry there counts
    // as 0.
    return id == "default" ? 1 : Session().UserInventory->trails.GetOr(id, 0);
}

void BlueprintItem::Initialize(const Blueprint& data) {
    blueprint = data;
    // Initialize can run again on the same item, so the pool is built the first time and then only
    // refilled.
    if (!materialPool) materialPool.emplace(*materialContainer);
    rarityFrame->Show(blueprint.rarity);
    picture->Show(ClaimableReward{.type = ClaimableRewardType::BLUEPRINT, .subType = blueprint.id});
    nameLabel->SetText(Localization::Get(blueprint.names));
    categoryLabel->SetText(GetText(blueprint.category));
    ownedLabel->SetText(Localization::Get("owned_x", GetOwnedTrails(blueprint.id)));
    materialPool->Set(blueprint.materials);
    // Read while the alert still stands: the panel clears the blueprint alerts only after it has
    // filled its list.
    newGo->SetActive(BadgeController::Instance().GetAlert("blueprints_" + blueprint.id) > 0);
    ShowSelection();
}

void BlueprintItem::ShowSelection() {
    selectedGo->SetActive(object->GetInParents<CollectionPanel>()->SelectedTrail == blueprint.id);
}

void BlueprintItem::OnClickCraft() { Dialogs::Get<CraftingUI>().Open(blueprint); }

void LockedBlueprintItem::Initialize(const Blueprint& data) {
    rarity = data.rarity;
    if (!materialPool) materialPool.emplace(*materialContainer);
    rarityFrame->Show(rarity);
    nameLabel->SetText(Localization::Get(data.names));
    categoryLabel->SetText(GetText(data.category));
    // Only the number of materials is given away. A trail of three materials gets three empty
    // values, and so three placeholders.
    materialPool->Set(std::vector<std::any>(data.materials.size()));
}

void LockedBlueprintItem::OnClickInfo() {
    ShowToast(rarity == Rarity::COMMON ? "common_blueprints_unlock_info" : "blueprints_unlock_info");
}

}
