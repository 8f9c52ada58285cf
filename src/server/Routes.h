// The calls that the server answers, by route.
//
//     void AddFriendshipCalls(Routes& routes) {
//         routes.Add("friendship/blockUser", BlockUser);
//         routes.Add("shop/buyBox", BuyBox, {.keepsAnswer = true});
//         routes.Add("user/addPenalty", AddPenalty, {.right = Right::MODERATOR});
//     }
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/data/Describe.h"
#include "engine/data/Json.h"

namespace Brastel {

struct Call;

// What a player may do beyond the rest. An admin may do all of it.
DESCRIBED_ENUM(Right, NONE, ADMIN, MODERATOR, LEVEL_REVIEWER, DAILY_LEVEL_REVIEWER, BOT_RUNNER)

struct RouteOptions {
    Right right{};
    // For calls that pay or store: a caller who hasn't got the answer gets the same one when he asks again.
    bool keepsAnswer = false;
    size_t largestBody = 256 << 10;  // bytes
};

struct Route : RouteOptions {
    Json (*function)(Call&) = nullptr;
};

class Routes {
public:
    void Add(std::string name, Json (*function)(Call&), RouteOptions options = {}) {
        all.emplace(std::move(name), Route{options, function});
    }
    const Route* Find(const std::string& name) const {
        const auto place = all.find(name);
        return place == all.end() ? nullptr : &place->second;
    }
    const std::unordered_map<std::string, Route>& All() const { return all; }

private:
    std::unordered_map<std::string, Route> all;
};

// One for each file of calls.
void AddUserCalls(Routes& routes);
void AddFriendshipCalls(Routes& routes);
void AddGroupCalls(Routes& routes);
void AddLobbyCalls(Routes& routes);
void AddClubCalls(Routes& routes);
void AddReportCalls(Routes& routes);
void AddInventoryCalls(Routes& routes);
void AddShopCalls(Routes& routes);
void AddLevelCalls(Routes& routes);
void AddRunCalls(Routes& routes);
void AddLeaderboardCalls(Routes& routes);
void AddEventCalls(Routes& routes);
void AddMatchmakingCalls(Routes& routes);

}
