// The game of a lobby, for whoever plays or watches it: the way out of it, and what happens when the lobby
// goes on without the player.
#pragma once

#include <functional>

namespace Brastel {

class LobbyGame final {
public:
    // Once a frame. `end` leads on when the host has stopped the game; who was removed is told.
    void Watch(const std::function<void()>& end);

    // Asks first: the host ends the game for everybody, a member leaves the lobby. Then comes `end`.
    void AskToLeave(std::function<void()> end);
    void LeaveLobby(std::function<void()> callback);

    void Reset() { isLeaving = false; }

private:
    bool isLeaving = false;  // the player has asked for it
};

}
