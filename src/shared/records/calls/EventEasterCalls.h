// The Easter event: eggs found in races, and its shop.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct Reward;
struct UserEasterEvent;

template <template <class...> class Side>
struct EventEasterCalls {
    template <class... Types>
    using Call = Side<EventEasterServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::shared_ptr<UserEasterEvent>> InitializeEvent{
        "EventEaster/initializeEvent", {"eventId"}, {"event"}};
    static constexpr Call<Takes<>> AddEgg{"EventEaster/addEgg"};
    // The place in the event's shop, and the material that the player picked where the reward leaves the
    // choice.
    static constexpr Call<Takes<int32_t, std::string>, std::shared_ptr<Reward>> BuyOffer{
        "EventEaster/buyOffer", {"index", "chosenMaterialId"}, {"reward"}};
};

}
