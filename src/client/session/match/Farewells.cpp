#include "src/client/session/match/Farewells.h"

#include "src/client/backend/ServerTime.h"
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
// Until a call arrives that nobody waits for any more.
constexpr TimeSpan LATEST_CALL = TimeSpan::FromSeconds(10);

}

void Farewells::OnStart() {
    Session().OnDataShutdown.Add(this, [this] {
        StopRoutines();
        queueFarewell.reset();
    });
}

void Farewells::LeaveLobby(const std::string& lobbyId) {
    leavingLobby.Stop();
    leavingLobby =
        Say([](Heard heard) { LobbyService::LeaveLobby(heard); },
            [lobbyId](const UserRoom& room) { return !lobbyId.empty() && room.lobbyId == lobbyId; });
}

void Farewells::LeaveQueue(const std::string& earlierRaceId) {
    leavingQueue.Stop();
    const DateTime latest = ServerTime::Now() + LATEST_CALL;  // who has come later is there on another device
    leavingQueue = Say(
        [this](Heard heard) {
            queueFarewell = heard;
            MatchmakingService::LeaveQueue(Session().UserRoom->groupId, heard);
        },
        [=](const UserRoom& room) {
            return room.queueType != QueueType::NONE && room.joinedDate < latest &&
                   (room.raceId.empty() || room.raceId != earlierRaceId);
        });
}

void Farewells::EnterQueue(std::function<void()> join) {
    leavingQueue.Stop();
    if (!queueFarewell || queueFarewell->Answer()) return join();
    SpinnerController::Instance().Open();
    Run(JoinOnceAnswered(std::move(join)));
}

Routine Farewells::JoinOnceAnswered(std::function<void()> join) {
    Until answered([this] { return queueFarewell->Answer().has_value(); });
    co_await std::move(answered);
    join();
}

// Not while something is asked that may lead into another one, and only once it is known where the player is:
// while the line was cut, another device of theirs may have gone on elsewhere.
RoutineHandle Farewells::Say(
    std::function<void(Heard)> farewell, std::function<bool(const UserRoom&)> isThere) {
    const double latest = GetClock().realTime + LONGEST_FAREWELL;
    return Run(UntilHeard(std::move(farewell), [latest, isThere = std::move(isThere)] {
        const auto& room = Session().UserRoom;
        return room && isThere(*room) && LiveDatabase::Instance().IsUpToDate() &&
               !SpinnerController::Instance().IsOpen() && GetClock().realTime < latest;
    }));
}

}
