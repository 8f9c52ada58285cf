#include "src/client/session/FloatingButtons.h"

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

REGISTER_COMPONENT(FloatingButtons)

void FloatingButtons::OnClickGroup() { Dialogs::Get<FriendsUIBase>().Open(); }
void FloatingButtons::OnClickLobby() { Dialogs::Get<LobbySideUIBase>().Open(); }

// Where they lead to, they are in the way.
void FloatingButtons::Update() {
    buttons->SetActive(!Dialogs::FindOpen<FriendsUIBase>() && !Dialogs::FindOpen<LobbySideUIBase>());
}

}
