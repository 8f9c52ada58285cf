#include "src/features/match/online/LobbyGame.h"

#include "engine/base/Log.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

void StopGame(std::function<void()> end) {
    SpinnerController::Instance().Open();
    LobbyService::StopGame([end = std::move(end)](LobbyServiceResult result) {
        SpinnerController::Instance().Close();
        if (result == LobbyServiceResult::SUCCESS) return end();
        AlertController::Instance().Open(GetText(result), {AlertButton::Ok()});
    });
}

}

void LobbyGame::Watch(const std::function<void()>& end) {
    DataController& data = DataController::Instance();
    const Lobby* lobby = data.Lobby.get();
    if (lobby && !lobby->InGame()) {
        Log::Info("lobby game stopped");
        return end();
    }
    if (isLeaving || (lobby && FindBy(lobby->members, &LobbyMember::id, data.User->id))) return;
    if (data.UserRoom) data.UserRoom->lobbyId.clear();
    Screens::Instance().OpenMenu();
    AlertController::Instance().Open(Localization::Get("removed_from_lobby"), {AlertButton::Ok()});
}

void LobbyGame::AskToLeave(std::function<void()> end) {
    const bool isHost = DataController::Instance().IsLobbyHost();
    auto leave = [=, this] { isHost ? StopGame(end) : LeaveLobby(end); };
    AlertController::Instance().Open(
        Localization::Get(isHost ? "stop_lobby_game_confirm" : "leave_lobby_confirm"),
        {AlertButton::Yes(leave), AlertButton::No()});
}

void LobbyGame::LeaveLobby(std::function<void()> callback) {
    isLeaving = true;
    DataController::Instance().LeaveLobby(std::move(callback));
}

}
