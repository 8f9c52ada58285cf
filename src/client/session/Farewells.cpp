/*
 * Tells the backend that the player leaves a lobby or a queue, in routines that go on while the
 * session's room still shows the player there. Each kind has its own handle, so a new farewell
 * replaces the one before it, and the shutdown of the session's data stops them.
 */
#include "src/client/session/Farewells.h"

#include "src/client/backend/calls/LobbyService.h"
#include "src/client/backend/calls/MatchmakingService.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

REGISTER_COMPONENT(Farewells)

namespace {

// After that the servers have let go of whoever was away, and the player may be there on another device.
constexpr double LONGEST_FAREWELL = 150;  // seconds

}

void Farewells::OnStart() {
    Session().OnDataShutdown.Add(this, [this] { StopRoutines(); });
}

void Farewells::LeaveLobby(const std::string& lobbyId) {
    leavingLobby.Stop();
    // An empty id must not match a room without a lobby.
    leavingLobby =
        Say([](Heard heard) { LobbyService::LeaveLobby(heard); },
            [lobbyId](const UserRoom& room) { return !lobbyId.empty() && room.lobbyId == lobbyId; });
}

void Farewells::LeaveQueue(const std::string& earlierRaceId) {
    leavingQueue.Stop();
    leavingQueue = Say(
        [](Heard heard) { MatchmakingService::LeaveQueue("", heard); },
        [earlierRaceId](const UserRoom& room) {
            // With earlier race A, a room showing A no longer counts as queueing, one showing B or
            // no race does.
            return room.queueType != QueueType::NONE && (room.raceId.empty() || room.raceId != earlierRaceId);
        });
}

// Not while something is asked that may lead into another one.
RoutineHandle Farewells::Say(
    std::function<void(Heard)> farewell, std::function<bool(const UserRoom&)> isThere) {
    // Fixed once at the start: begun at 1000, it ends at 1150.
    const double latest = GetClock().realTime + LONGEST_FAREWELL;
    return Run(UntilHeard(std::move(farewell), [latest, isThere = std::move(isThere)] {
        const auto& room = Session().UserRoom;
        return room && isThere(*room) && LiveDatabase::Instance().IsConnected() &&
               !SpinnerController::Instance().IsOpen() && GetClock().realTime < latest;
    }));
}

}
