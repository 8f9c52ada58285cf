// Whoever leaves a lobby or a queue while the line is cut has left it: the servers are told until they know.
// Others would wait for the player meanwhile, or race against somebody who isn't there.
#pragma once

#include "src/client/session/UntilHeard.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct UserRoom;

class Farewells final : public Singleton<Farewells> {
public:
    // When the servers haven't answered who wanted to leave, or to enter: they may have heard it. A race that
    // the player had before stays theirs.
    void LeaveLobby(const std::string& lobbyId);
    void LeaveQueue(const std::string& earlierRaceId = "");
    // The player is in one again.
    void EnterLobby() { leavingLobby.Stop(); }
    // They are about to: `join` waits for a farewell that is on its way, which might arrive after it.
    void EnterQueue(std::function<void()> join);

    void OnStart() override;

private:
    RoutineHandle Say(std::function<void(Heard)> farewell, std::function<bool(const UserRoom&)> isThere);
    Routine JoinOnceAnswered(std::function<void()> join);

    RoutineHandle leavingLobby, leavingQueue;
    std::optional<Heard> queueFarewell;  // the last one
};

}
