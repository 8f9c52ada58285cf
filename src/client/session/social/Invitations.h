// Invitations into groups and lobbies, and the way into and out of a lobby.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/Routine.h"

namespace Brastel {

class Invitations {
public:
    bool ShouldBlockInvitations() const;
    void JoinLobby(const std::string& lobbyId);  // its page opens; asks before another lobby is left for it
    void LeaveLobby(std::function<void()> callback = nullptr);  // called back whatever the answer is

protected:
    // One at a time, and none before the first screen is open: whoever accepts leaves the screen.
    Routine ShowInvitations();

private:
    bool ShowGroupInvitation();
    bool ShowLobbyInvitation();

    // Those that were offered; they are known by their dates alone.
    std::vector<DateTime> seenGroupInvitations, seenLobbyInvitations;
};

}
