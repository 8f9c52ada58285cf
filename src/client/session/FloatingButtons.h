// The two buttons that float over pages while these want them: to the player's group, and to the lobby.
//
//     FloatingButtons::Instance().groupButton->AddRequest("queue");     while the page is open
//     FloatingButtons::Instance().groupButton->RemoveRequest("queue");
//
// They stand at the upper edge, right of the middle: pages leave that place free.
#pragma once

#include "src/client/ui/widgets/GlobalButton.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class FloatingButtons final : public Singleton<FloatingButtons> {
public:
    Ref<GlobalButton> groupButton, lobbyButton;

    void OnClickGroup();
    void OnClickLobby();

    void Update() override;

private:
    DESCRIBED_PRIVATELY(FloatingButtons)

    Ref<Object> buttons;
};
DESCRIBE(FloatingButtons, groupButton, lobbyButton, buttons, OnClickGroup, OnClickLobby)

}
