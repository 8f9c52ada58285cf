// The queues for races, and the way into a cup.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

enum class QueueType : int32_t;

template <template <class...> class Side>
struct MatchmakingCalls {
    template <class... Types>
    using Call = Side<MatchmakingServiceResult, Types...>;

    // Which levels the player has unlocked, the party if there is one, whether a result is still to be shown,
    // and whether the levels of the first generation are wanted.
    static constexpr Call<Takes<QueueType, bool, bool, bool, std::string, bool, bool>> JoinQueue{
        "matchmaking/joinQueue",
        {"queueType", "mediumLevels", "hardLevels", "seasonLevels", "groupId", "skippedResult",
         "forceGeneration1Levels"}};
    static constexpr Call<Takes<std::string>> LeaveQueue{"matchmaking/leaveQueue", {"groupId"}};
    // For the match server.
    static constexpr Call<Takes<std::string>, std::string> GetEventToken{
        "matchmaking/getEventToken", {"eventId"}, {"token"}};
};

}
