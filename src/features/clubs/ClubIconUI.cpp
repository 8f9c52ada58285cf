/*
 * Fills a list with the icons of the catalogue and hands the id of the tapped one to whoever
 * opened the dialog.
 */
#include "src/features/clubs/ClubIconUI.h"

#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(ClubIconItem)
REGISTER_COMPONENT(ClubIconUI)

void ClubIconItem::Initialize(const ClubIcon& icon) {
    clubIcon = icon;
    clubIconView->Initialize(icon.id);
}

void ClubIconItem::OnClickSelect() { object->GetInParents<ClubIconUI>()->Select(clubIcon.id); }

void ClubIconUI::Open(Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    clubIconPool->Set(GetCatalogues().clubIcons);
}

// Its rows can still be tapped while it closes.
void ClubIconUI::Select(const std::string& clubIcon) {
    if (!IsOpen()) return;
    Close();
    // The member is emptied before the call, so the callback may open this dialog again with a new
    // one.
    std::exchange(callback, nullptr)(clubIcon);
}

}
