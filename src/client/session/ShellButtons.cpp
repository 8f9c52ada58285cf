/*
 * Opens the dialogs behind the two floating buttons; the friends dialog gets its GROUP tab set
 * before it opens.
 */
#include "src/client/session/ShellButtons.h"

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

REGISTER_COMPONENT(ShellButtons)

void ShellButtons::OnClickGroup() {
    auto& friends = Dialogs::Get<FriendsUIBase>();
    friends.CurrentTab = FriendsTab::GROUP;
    friends.Open();
}

void ShellButtons::OnClickLobby() { Dialogs::Get<LobbySideUIBase>().Open(); }

}
