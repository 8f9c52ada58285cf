// The calls that the server answers, by route: which function does what the call's row in
// src/shared/records/calls describes.
//
//     void AddUserCalls(Routes& routes) {
//         using Calls = UserCalls<Served>;
//         routes.Add(Calls::SetCountry, [](Call& call, Country country) { … });
//         routes.Add(Calls::CheckShopOffers, CheckShopOffers, {.keepsAnswer = true});
//         routes.Add(Calls::AddPenalty, AddPenalty, {.right = Right::MODERATOR});
//     }
#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "engine/data/Describe.h"
#include "engine/data/Json.h"

namespace Brastel {

class Server;
struct Call;
// A row of src/shared/records/calls, as Served.h reads it.
template <class Result, class Arguments, class... Answers>
struct Served;

// What a player may do beyond the rest. An admin may do all of it.
DESCRIBED_ENUM(Right, NONE, ADMIN, MODERATOR, LEVEL_REVIEWER, DAILY_LEVEL_REVIEWER, BOT_RUNNER)

struct RouteOptions {
    Right right{};
    // For calls that pay or store: whoever hasn't got the answer gets the same one on asking again.
    bool keepsAnswer = false;
    size_t largestBody = 256 << 10;  // bytes
    // Of every text and list in what the call takes, however deep; files are as long as the body may be.
    size_t longestText = 4 << 10, longestList = 1000;
    bool isUpload = false;  // set by AddUpload
};
// Refuses what is longer.
void RequireLengths(const Json& argument, const RouteOptions& options);

// What a call does, once it has been read.
using CallWork = std::function<Json(Call&)>;

struct Route : RouteOptions {
    // Needs no store, and may happen on any thread.
    std::function<CallWork(const Server& server, const Json& data)> read;
};

class Routes {
public:
    template <class Row, class Function>
    void Add(const Row& row, Function function, RouteOptions options = {});
    // For files, which take long to unpack and check: `read` does that on another thread than all other
    // calls, and `function` gets what it returns. If that isn't all, Postponed.h helps.
    template <class Row, class Read, class Function>
    void AddUpload(const Row& row, Read read, Function function, RouteOptions options = {});

    const Route* Find(const std::string& name) const {
        const auto place = all.find(name);
        return place == all.end() ? nullptr : &place->second;
    }
    const std::unordered_map<std::string, Route>& All() const { return all; }

private:
    void Put(std::string name, const RouteOptions& options, decltype(Route::read) read) {
        all.emplace(std::move(name), Route{options, std::move(read)});
    }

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
