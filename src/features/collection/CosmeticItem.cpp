/*
 * Fills one tile of the collection with a skin, glider or hook and handles a tap on it. Initialize
 * copies the record first, since the alert key, the selection mark and a later tap all read that
 * copy. Which one is chosen is not stored here: the tile asks the CollectionPanel above it in the
 * object tree, so it has to sit below one.
 */
#include "src/features/collection/CosmeticItem.h"

#include "src/client/session/BadgeController.h"
#include "src/client/session/economy/SkinInfoUI.h"
#include "src/features/collection/CollectionPanel.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(CosmeticItem)

namespace {

std::string AlertKey(const Cosmetic& cosmetic) {
    using enum ClaimableRewardType;
    // A glider with the id "a" gives "gliderSkins_a". Whatever is neither a skin nor a glider
    // counts as a hook.
    const char* prefix = cosmetic.type == SKIN          ? "skins_"
                         : cosmetic.type == GLIDER_SKIN ? "gliderSkins_"
                                                        : "hookSkins_";
    return prefix + cosmetic.id;
}

}

void CosmeticItem::Initialize(const Cosmetic& data) {
    cosmetic = data;
    rarityFrame->Show(cosmetic.rarity);
    picture->Show(ClaimableReward{.type = cosmetic.type, .subType = cosmetic.id});
    nameLabel->SetText(Localization::Get(cosmetic.names));
    newGo->SetActive(BadgeController::Instance().GetAlert(AlertKey(cosmetic)) > 0);
    ShowSelection();
}

void CosmeticItem::ShowSelection() {
    selectedGo->SetActive(object->GetInParents<CollectionPanel>()->IsSelected(cosmetic.type, cosmetic.id));
}

void CosmeticItem::OnClickSelect() {
    // Gliders and hooks are chosen at once, while a skin opens its info dialog first.
    if (cosmetic.type != ClaimableRewardType::SKIN)
        return object->GetInParents<CollectionPanel>()->Select(cosmetic.type, cosmetic.id);
    Dialogs::Get<SkinInfoUI>().Open(*GetCatalogues().FindSkin(cosmetic.id), true);
}

}
