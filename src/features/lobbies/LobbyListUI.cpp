#include "src/features/lobbies/LobbyListUI.h"

#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/features/lobbies/LobbyFormUI.h"
#include "src/shared/core/VersionUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LobbyListUI)

void LobbyListUI::Open() {
    LobbyListUIBase::Open();
    lobbyInfos.clear();
    UpdateUI();
    noLobbiesGo->SetActive(false);
    spinnerGo->SetActive(true);
    refreshing.Stop();
    refreshing = Run(RefreshLobbies());
}

void LobbyListUI::Back() {
    LobbyListUIBase::Back();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

void LobbyListUI::OnClickCreate() { Dialogs::Get<CreateLobbyUI>().Open(); }

// What fails is tried again soon, without a word.
Routine LobbyListUI::RefreshLobbies() {
    for (;;) {
        auto isAnswered = std::make_shared<bool>(false);
        LobbyService::GetLobbies(
            std::string(APP_VERSION),
            [self = Ref(this), isAnswered](LobbyServiceResult result, std::vector<LobbyInfo> lobbies) {
                *isAnswered = true;
                if (!self || !self->IsOpen() || result != LobbyServiceResult::SUCCESS) return;
                self->lobbyInfos = std::move(lobbies);
                self->UpdateUI();
            });
        Until answered([isAnswered] { return *isAnswered; });
        co_await std::move(answered);
        co_await RealSeconds(REFRESH_INTERVAL);
    }
}

void LobbyListUI::UpdateUI() {
    lobbyPool->Set(lobbyInfos);
    noLobbiesGo->SetActive(lobbyInfos.empty());
    spinnerGo->SetActive(false);
}

}
