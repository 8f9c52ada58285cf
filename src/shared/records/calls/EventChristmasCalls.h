// The Christmas event: candy canes and biscuits found in races, and its shop.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct Reward;
struct UserChristmasEvent;

template <template <class...> class Side>
struct EventChristmasCalls {
    template <class... Types>
    using Call = Side<EventChristmasServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::shared_ptr<UserChristmasEvent>> InitializeEvent{
        "eventChristmas/initializeEvent", {"eventId"}, {"event"}};
    static constexpr Call<Takes<>> AddCandyCane{"eventChristmas/addCandyCane"};
    static constexpr Call<Takes<int32_t>> AddBiscuit{"eventChristmas/addBiscuit", {"index"}};
    // The place in the event's shop, and the material that the player picked where the reward leaves the
    // choice.
    static constexpr Call<Takes<int32_t, std::string>, std::shared_ptr<Reward>> BuyOffer{
        "eventChristmas/buyOffer", {"index", "chosenMaterialId"}, {"reward"}};
};

}
