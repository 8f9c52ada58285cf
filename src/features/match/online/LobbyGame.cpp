/*
 * Takes the player out of a lobby game, on request or because the lobby has changed: both requests
 * set isLeaving before they go out, and Watch reads it so as not to report the player's own
 * departure as a removal.
 */
#include "src/features/match/online/LobbyGame.h"

#include "engine/base/Log.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/UntilHeard.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

void LobbyGame::Watch(const std::function<void()>& end) {
    DataController& data = Session();
    const Lobby* lobby = data.Lobby.get();
    if (lobby && !lobby->InGame()) {
        Log::Info("lobby game stopped");
        if (!isLeaving) ShowToast("lobby_game_ended");
        return end();
    }
    // A missing lobby counts as removal too, unless the player is leaving; the members are
    // searched just when there is a lobby.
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

// A fault holds nobody back: the lobby's page goes on trying to stop the game for the others.
void LobbyGame::StopGame(std::function<void()> end) {
    // Set before the request, so that Watch shows no toast if the lobby stops before the answer
    // comes. A refusal clears it again, and `end` isn't called.
    isLeaving = true;
    LobbyService::StopGame(WhileCovered([this, end = std::move(end)](LobbyServiceResult result) {
        if (!IsRefusal(result)) return end();
        isLeaving = false;
        ShowProblem(result);
    }));
}

void LobbyGame::LeaveLobby(std::function<void()> callback) {
    isLeaving = true;
    Session().LeaveLobby(std::move(callback));
}

}
