#include "src/features/match/online/LobbyGame.h"

#include "engine/base/Log.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

namespace {

void StopGame(std::function<void()> end) {
    SpinnerController::Instance().Open();
    LobbyService::StopGame([end = std::move(end)](LobbyServiceResult result) {
        SpinnerController::Instance().Close();
        if (result == LobbyServiceResult::SUCCESS) return end();
        ShowProblem(result);
    });
}

}

void LobbyGame::Watch(const std::function<void()>& end) {
    DataController& data = Session();
    const Lobby* lobby = data.Lobby.get();
    if (lobby && !lobby->InGame()) {
        Log::Info("lobby game stopped");
        return end();
    }
    if (isLeaving || (lobby && FindBy(lobby->members, &LobbyMember::id, data.User->id))) return;
    if (data.UserRoom) data.UserRoom->lobbyId.clear();
    Screens::Instance().OpenMenu();
    ShowAlert("removed_from_lobby");
}

void LobbyGame::AskToLeave(std::function<void()> end) {
    const bool isHost = Session().IsLobbyHost();
    auto leave = [=, this] { isHost ? StopGame(end) : LeaveLobby(end); };
    Ask(isHost ? "stop_lobby_game_confirm" : "leave_lobby_confirm", leave);
}

void LobbyGame::LeaveLobby(std::function<void()> callback) {
    isLeaving = true;
    Session().LeaveLobby(std::move(callback));
}

}
