/*
 * Lists the icons that the player owns and puts on the one that is clicked. Open builds the cards
 * from the catalogue, the inventory and the alerts; each card's callback leads to Select. Select
 * sends the choice, then changes the session's user, and after that refreshes the home panel and
 * the profile if they are open.
 */
#include "src/features/profile/PlayerIconUI.h"

#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"

namespace Brastel {

REGISTER_COMPONENT(PlayerIconUI)

void PlayerIconUI::Open() {
    PlayerIconUIBase::Open();
    const DataController& data = Session();
    auto& badges = BadgeController::Instance();
    std::vector<ChoiceItemData> items;
    for (const PlayerIcon& icon : GetCatalogues().playerIcons) {
        // The default icon is offered to everyone, as it need not be in the inventory.
        if (icon.id != "default" && !Contains(data.UserInventory->playerIcons, icon.id)) continue;
        items.push_back(
            {.picture = "textures/ui/playerIcons/" + icon.id,
             .isSelected = data.User->playerIcon == icon.id,
             .isNew = badges.GetAlert("playerIcons_" + icon.id) > 0,
             .select = [this, id = icon.id] { Select(id); }});
    }
    playerIconPool->Set(items);
    badges.ClearAlerts("playerIcons_");  // this time they still have their dots
}

// Seen at once; nobody waits for the server.
void PlayerIconUI::Select(const std::string& playerIcon) {
    // A click that arrives after the dialog has closed changes nothing.
    if (!IsOpen()) return;
    UserService::SetPlayerIcon(playerIcon);
    Session().User->playerIcon = playerIcon;
    Close();
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
    if (auto* profile = Dialogs::FindOpen<ProfileUI>()) {
        // The profile dialog has its own record of the player, so the session's change must be
        // repeated there before the redraw.
        profile->UserProfile->playerIcon = playerIcon;
        profile->UpdateUserInfoUI();
    }
    Analytics::LogEvent(Analytics::EVENT_SET_PLAYER_ICON, {{"cosmetic_id", playerIcon}});
}

}
