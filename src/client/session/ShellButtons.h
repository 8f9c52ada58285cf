// The floating buttons that lead to the player's group and lobby, on every page that asks for them:
//
//     ShellButtons::Instance().groupButton->AddRequest("home");
#pragma once

#include "src/client/ui/widgets/GlobalButton.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class ShellButtons final : public Singleton<ShellButtons> {
public:
    void OnClickGroup();
    void OnClickLobby();

    Ref<GlobalButton> groupButton, lobbyButton;
};
DESCRIBE(ShellButtons, groupButton, lobbyButton, OnClickGroup, OnClickLobby)

}
