// The Halloween event: pumpkins found in races, and its shop.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct Reward;
struct UserHalloweenEvent;

template <template <class...> class Side>
struct EventHalloweenCalls {
    template <class... Types>
    using Call = Side<EventHalloweenServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::shared_ptr<UserHalloweenEvent>> InitializeEvent{
        "eventHalloween/initializeEvent", {"eventId"}, {"event"}};
    static constexpr Call<Takes<>> AddPumpkin{"eventHalloween/addPumpkin"};
    // The place in the event's shop, and the material that the player picked where the reward leaves the
    // choice.
    static constexpr Call<Takes<int32_t, std::string>, std::shared_ptr<Reward>> BuyOffer{
        "eventHalloween/buyOffer", {"index", "chosenMaterialId"}, {"reward"}};
};

}
