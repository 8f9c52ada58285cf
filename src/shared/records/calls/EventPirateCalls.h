// The pirate event: keys found in races, and its shop.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct Reward;
struct UserPirateEvent;

template <template <class...> class Side>
struct EventPirateCalls {
    template <class... Types>
    using Call = Side<EventPirateServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::shared_ptr<UserPirateEvent>> InitializeEvent{
        "eventPirate/initializeEvent", {"eventId"}, {"event"}};
    static constexpr Call<Takes<>> AddKey{"eventPirate/addKey"};
    // The place in the event's shop, and the material that the player picked where the reward leaves the
    // choice.
    static constexpr Call<Takes<int32_t, std::string>, std::shared_ptr<Reward>> BuyOffer{
        "eventPirate/buyOffer", {"index", "chosenMaterialId"}, {"reward"}};
};

}
