// Events that last for a while.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct GameEvent;

template <template <class...> class Side>
struct EventCalls {
    template <class... Types>
    using Call = Side<EventServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::shared_ptr<GameEvent>> GetEvent{
        "event/getEvent", {"eventId"}, {"event"}};
    // Those that ended before that date, the latest first.
    static constexpr Call<Takes<std::string, DateTime>, std::vector<std::shared_ptr<GameEvent>>>
        GetPastEvents{"event/getPastEvents", {"appVersion", "endDate"}, {"events"}};
};

}
