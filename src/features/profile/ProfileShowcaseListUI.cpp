/*
 * Lists the player's showcase slots and opens the editor for the one that is clicked. Open builds
 * slot 0 from what the session's user wears and the others from the user's showcases. Each item
 * works out its own lock from the inventory, and its index is what the editor gets to find the
 * slot again.
 */
#include "src/features/profile/ProfileShowcaseListUI.h"

#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/features/profile/ProfileShowcaseUI.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileShowcaseItem)
REGISTER_COMPONENT(ProfileShowcaseListUI)

void ProfileShowcaseItem::Initialize(const ProfileShowcaseItemData& data) {
    const CosmeticShowcase& showcase = data.showcase;
    index = data.index;
    // The main slot is never locked; one upgrade unlocks all the others together.
    isLocked = index > 0 &&
               !Contains(Session().UserInventory->scienceUpgrades, ScienceUpgradeType::ADVANCED_SHOWCASE);
    titleLabel->SetText(
        index == 0 ? Localization::Get("main_slot") : Localization::Get("extra_slot_x", index));
    skinView->Initialize(showcase.skin);
    trailView->Initialize(showcase.trail);
    const bool hasSecondary = !showcase.secondaryTrail.empty();
    secondaryTrailView->object->SetActive(hasSecondary);
    noSecondaryTrailGo->SetActive(!hasSecondary);
    if (hasSecondary) secondaryTrailView->Initialize(showcase.secondaryTrail);
    // A showcase may be stored as enabled while the upgrade is missing; it is then shown as
    // locked, not as selected.
    selectedGo->SetActive(showcase.enabled && !isLocked);
    lockedGo->SetActive(isLocked);
    lockedLabel->SetText(isLocked ? Localization::Get("unlock_advanced_showcase_in_lab") : "");
}

void ProfileShowcaseItem::OnClickSelect() {
    auto* list = Dialogs::FindOpen<ProfileShowcaseListUI>();
    // The item has no link to its dialog, so it looks for the open one and does nothing if there
    // is none.
    if (isLocked || !list) return;
    if (auto* profile = Dialogs::FindOpen<ProfileUI>()) profile->Preview().ResetState();
    list->Close();
    Dialogs::Get<ProfileShowcaseUI>().Open(index);
}

void ProfileShowcaseListUI::Open() {
    BaseUI::Open();
    const User& user = *Session().User;
    std::vector<ProfileShowcaseItemData> slots{{0, {true, user.skin, user.trail, user.secondaryTrail}}};
    // The index is the number of slots so far: the first showcase gets 1, the second 2. Slot n is
    // therefore showcases[n - 1], which the editor relies on.
    for (const CosmeticShowcase& showcase : user.showcases) slots.push_back({int(slots.size()), showcase});
    profileShowcasePool->Set(slots);
    BadgeController::Instance().ClearAlerts("profileShowcases");
}

}
