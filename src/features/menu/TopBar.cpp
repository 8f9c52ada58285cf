/*
 * Shows the player's level, experience and balances from the session's data, and turns a click on
 * either balance into a way to the matching part of the shop.
 */
#include "src/features/menu/TopBar.h"

#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(TopBar)

namespace {

// The panel has to be opened before it is looked up. The result may be null, so both callers test
// it before they scroll.
ShopPanelBase* OpenShop() {
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::SHOP);
    return MenuTabs::FindOpen<ShopPanelBase>();
}

}

void TopBar::UpdateUI() {
    const DataController& data = Session();
    levelBar->SetValue(data.User->level, data.User->xp);
    coinsLabel->SetText(std::to_string(data.UserInventory->coins));
    diamondsLabel->SetText(std::to_string(data.UserInventory->diamonds));
}

void TopBar::OnClickCoins() {
    if (ShopPanelBase* shop = OpenShop()) shop->ScrollToCoins();
}

void TopBar::OnClickDiamonds() {
    if (ShopPanelBase* shop = OpenShop()) shop->ScrollToDiamonds();
}

}
