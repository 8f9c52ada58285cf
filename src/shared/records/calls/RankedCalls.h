// Ranked levels and their standings.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes two calls that take nothing and answer with several values, whose names must stay in
// the order of the answer types.
struct RankedLeaderboard;
struct RankedLevelParams;
struct RankedLevels;
struct UserRanked;

template <template <class...> class Side>
struct RankedCalls {
    template <class... Types>
    using Call = Side<RankedServiceResult, Types...>;

    // And the player's own place.
    static constexpr Call<Takes<>, std::shared_ptr<RankedLeaderboard>, int32_t> GetRankedLeaderboard{
        "ranked/getRankedLeaderboard", {}, {"leaderboard", "position"}};
    // One call brings the levels, their parameters and the player's own state together, in that
    // order.
    static constexpr Call<
        Takes<>, std::shared_ptr<RankedLevels>, std::vector<RankedLevelParams>, std::shared_ptr<UserRanked>>
        InitializeRanked{
            "ranked/initializeRanked", {}, {"rankedLevels", "allRankedLevelParams", "userRanked"}};
};

}
