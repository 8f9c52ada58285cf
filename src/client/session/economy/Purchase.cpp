/*
 * Brings the client up to date after a purchase: takes the price from the purse and redraws the
 * shop if it is open.
 */
#include "src/client/session/economy/Purchase.h"

#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

void Spend(int price, VirtualCurrency currency) {
    // A currency without a purse changes nothing.
    if (int* purse = FindPurse(*Session().UserInventory, currency)) *purse -= price;
}

void RefreshShop() {
    if (auto* shop = MenuTabs::FindOpen<ShopPanelBase>()) shop->UpdateUI();
}

}
