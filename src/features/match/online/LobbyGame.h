// The game of a lobby, for whoever plays or watches it: the way out of it, and what happens when the lobby
// goes on without the player.
#pragma once

#include <functional>

namespace Brastel {

class LobbyGame final {
public:
    // Once a frame. `end` leads on when the game was stopped; who was removed is told.
    void Watch(const std::function<void()>& end);

    // Asks first: the host ends the game for everybody, a member leaves the lobby. Then comes `end`.
    void AskToLeave(std::function<void()> end);
    void LeaveLobby(std::function<void()> callback);

    void Reset() { isLeaving = false; }

private:
    void StopGame(std::function<void()> end);

    bool isLeaving = false;  // the player has asked for it
};

}
