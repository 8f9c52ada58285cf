/*
 * Shows a skin large, with a button to select it in the collection if the caller asks for one.
 */
#include "src/client/session/economy/SkinInfoUI.h"

#include "src/client/session/MenuTabs.h"
#include "src/shared/records/economy/Cosmetics.h"

namespace Brastel {

REGISTER_COMPONENT(SkinInfoUI)

void SkinInfoUI::Open(const Skin& skin, bool showUseButton) {
    BaseUI::Open();
    // Only the id is kept, for the click on that button.
    skinId = skin.id;
    ShowSkin(skin);
    useButton->object->SetActive(showUseButton);
}

void SkinInfoUI::OnClickUse() {
    MenuTabs::Get<CollectionPanelBase>().SetSelectedSkin(skinId);
    Close();
}

}
