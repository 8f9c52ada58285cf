/*
 * Leads from the floating buttons to the group's tab and the lobby, and lets pages ask for a group
 * button under their own name.
 */
#include "src/client/session/social/ShellButtons.h"

#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

REGISTER_COMPONENT(ShellButtons)

void ShellButtons::OnClickGroup() {
    auto& friends = Dialogs::Get<FriendsUIBase>();
    friends.CurrentTab = FriendsTab::GROUP;
    friends.Open();
}

void ShellButtons::OnClickLobby() { Dialogs::Get<LobbySideUIBase>().Open(); }

void ShellButtons::OfferGroup(const std::string& page, Button button) {
    const auto& room = Session().UserRoom;
    if (room && !room->groupId.empty()) (Instance().*button)->AddRequest(page);
}

// Doesn't look at the room: the group may have ended since the page made its request.
void ShellButtons::WithdrawGroup(const std::string& page, Button button) {
    (Instance().*button)->RemoveRequest(page);
}

}
