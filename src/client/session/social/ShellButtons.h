// The floating buttons that lead to the player's group and lobby, on every page that asks for them:
//
//     ShellButtons::Instance().groupButton->AddRequest("home");
#pragma once

#include "src/client/ui/widgets/GlobalButton.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class ShellButtons final : public Singleton<ShellButtons> {
public:
    // For a page that leads to the group if there is one, from its opening to its end.
    using Button = Ref<GlobalButton> ShellButtons::*;
    static void OfferGroup(const std::string& page, Button button = &ShellButtons::groupButton);
    static void WithdrawGroup(const std::string& page, Button button = &ShellButtons::groupButton);

    void OnClickGroup();
    void OnClickLobby();

    Ref<GlobalButton> groupButton, lobbyButton;
    Ref<GlobalButton> editorGroupButton;  // where the panels of an editor leave room
};
DESCRIBE(ShellButtons, groupButton, lobbyButton, editorGroupButton, OnClickGroup, OnClickLobby)

}
