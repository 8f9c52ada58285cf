/*
 * Keeps a list of lobbies up to date by a routine that asks the service again and again. Open
 * empties the list and starts the routine; each successful answer replaces lobbyInfos, from which
 * UpdateUI fills the pool of rows.
 */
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
    StartRefreshing();
}

void LobbyListUI::StartRefreshing() {
    noLobbiesGo->SetActive(false);
    failedGo->SetActive(false);
    spinnerGo->SetActive(true);
    // The earlier loop has to end first, or two would send requests side by side.
    refreshing.Stop();
    refreshing = Run(RefreshLobbies());
}

void LobbyListUI::Back() {
    LobbyListUIBase::Back();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

void LobbyListUI::OnClickCreate() { Dialogs::Get<CreateLobbyUI>().Open(); }

// What fails is tried again soon. Only where no lobbies are shown yet the player is told.
Routine LobbyListUI::RefreshLobbies() {
    for (;;) {
        // Shared with the callback, which may outlive this routine. The pause starts only after
        // the answer, so one loop has no two requests under way: with an answer after 2 seconds,
        // the next request follows 7 seconds after the last.
        auto isAnswered = std::make_shared<bool>(false);
        LobbyService::GetLobbies(
            std::string(APP_VERSION),
            [self = Ref(this), isAnswered](LobbyServiceResult result, std::vector<LobbyInfo> lobbies) {
                *isAnswered = true;
                if (!self || !self->IsOpen()) return;
                const bool isAnswer = result == LobbyServiceResult::SUCCESS;
                if (isAnswer) self->lobbyInfos = std::move(lobbies);
                if (isAnswer || self->spinnerGo->IsActive()) self->UpdateUI();
                if (isAnswer || !self->lobbyInfos.empty()) return;
                self->noLobbiesGo->SetActive(false);
                self->failedGo->SetActive(true);
                self->failedLabel->SetText(GetText(result));
            });
        Until answered([isAnswered] { return *isAnswered; });
        co_await std::move(answered);
        co_await RealSeconds(REFRESH_INTERVAL);
    }
}

void LobbyListUI::UpdateUI() {
    lobbyPool->Set(lobbyInfos);
    noLobbiesGo->SetActive(lobbyInfos.empty());
    failedGo->SetActive(false);
    spinnerGo->SetActive(false);
}

}
