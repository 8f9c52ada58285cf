/*
 * Closes first, because this dialog otherwise stays open when the screen changes.
 */
#include "src/features/match/queue/JoiningGameUI.h"

#include "src/client/session/Screens.h"

namespace Brastel {

REGISTER_COMPONENT(JoiningGameUI)

void JoiningGameUI::OnClickCancel() {
    Close();
    Screens::Instance().OpenMenu();
}

}
