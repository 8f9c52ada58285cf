/*
 * Keeps the people view current while the panel is open: each lobby change and each tab choice
 * ends in the same redraw, and closing stops the listening.
 */
#include "src/features/lobbies/LobbySideUI.h"

#include "src/client/session/DataController.h"

namespace Brastel {

REGISTER_COMPONENT(LobbySideUI)

void LobbySideUI::Open() {
    LobbySideUIBase::Open();
    UpdateUI();
    Session().OnLobbyChanged.Add(this, [this](auto&&...) { UpdateUI(); });
}

void LobbySideUI::Close(std::function<void()> callback) {
    Session().OnLobbyChanged.Remove(this);
    LobbySideUIBase::Close(std::move(callback));
}

void LobbySideUI::OnChooseTab(int index) {
    CurrentTab = LobbySideTab(index);
    UpdateUI();
}

}
