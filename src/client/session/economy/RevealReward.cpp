/*
 * Adds what was granted to the inventory of the session, lets the player see it, and redraws the
 * menu. The inventory comes first, so that the menu is redrawn from the new amounts.
 */
#include "src/client/session/economy/RevealReward.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

// Touches only what is open, so it can be called from anywhere in the session.
void RefreshMenu() {
    if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
}

void RevealReward(const Reward& reward) {
    DataController& data = Session();
    data.UserInventory->AddReward(reward, data);
    Dialogs::Get<RewardUIBase>().Open(reward);
    RefreshMenu();
}

// Without a reward the menu is still redrawn, as the answer may have changed something else.
void RevealReward(const std::shared_ptr<Reward>& reward) { reward ? RevealReward(*reward) : RefreshMenu(); }

void RevealRewards(const std::vector<Reward>& rewards) {
    DataController& data = Session();
    // All are added before the first one is shown.
    for (const Reward& reward : rewards) data.UserInventory->AddReward(reward, data);
    Screens::Instance().Menu().ShowPendingRewards();
    RefreshMenu();
}

// Removes it from the list here as well as through the service. The call is made even if the list
// here doesn't have it.
void ForgetShownReward(const std::string& rewardId) {
    std::erase_if(Session().UserInventory->pendingRewards, [&](const Reward& pending) {
        return pending.id == rewardId;
    });
    InventoryService::DeletePendingReward(rewardId);
}

}
