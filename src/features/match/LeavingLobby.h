// The way out of a lobby's game: its host ends the game for everybody, a member leaves the lobby. Both are asked first.
#pragma once

#include <functional>

namespace Brastel {

// `leaveLobby` is what a member does, and calls back; `end` leads on to the menu.
void AskToLeaveLobbyGame(std::function<void(std::function<void()>)> leaveLobby, std::function<void()> end);

}
