/*
 * Asks before leaving a lobby's game, then either has LobbyService stop it for the host or hands
 * `end` to the member's `leaveLobby`.
 */
#include "src/features/match/LeavingLobby.h"

#include "src/client/backend/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/SpinnerController.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

static void StopGame(const std::function<void()>& end) {
    SpinnerController::Instance().Open();
    LobbyService::StopGame([end](LobbyServiceResult result) {
        SpinnerController::Instance().Close();
        // Only a stopped game leads on to `end`; otherwise the player stays and is told the
        // reason.
        if (result == LobbyServiceResult::SUCCESS) return end();
        AlertController::Instance().Open(GetText(result), {AlertButton::Ok()});
    });
}

void AskToLeaveLobbyGame(std::function<void(std::function<void()>)> leaveLobby, std::function<void()> end) {
    const bool isHost = DataController::Instance().IsLobbyHost();
    // Captures the role the question was worded for, so text and deed agree.
    auto leave = [=] { isHost ? StopGame(end) : leaveLobby(end); };
    AlertController::Instance().Open(
        Localization::Get(isHost ? "stop_lobby_game_confirm" : "leave_lobby_confirm"),
        {AlertButton::Yes(leave), AlertButton::No()});
}

}
