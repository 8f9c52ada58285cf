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

void ShellButtons::OfferGroup(const std::string& page) {
    const auto& room = Session().UserRoom;
    if (room && !room->groupId.empty()) Instance().groupButton->AddRequest(page);
}

void ShellButtons::WithdrawGroup(const std::string& page) { Instance().groupButton->RemoveRequest(page); }

}
