/*
 * Shows one skin and remembers its id, so that the optional use button can select it in the
 * collection panel and close the dialog.
 */
#include "src/features/shop/SkinInfoUI.h"

#include "src/client/session/MenuTabs.h"
#include "src/shared/records/Cosmetics.h"

namespace Brastel {

REGISTER_COMPONENT(SkinInfoUI)

void SkinInfoUI::Open(const Skin& skin, bool showUseButton) {
    BaseUI::Open();
    skinId = skin.id;
    ShowSkin(skin);
    useButton->object->SetActive(showUseButton);
}

void SkinInfoUI::OnClickUse() {
    MenuTabs::Get<CollectionPanelBase>().SetSelectedSkin(skinId);
    Close();
}

}
