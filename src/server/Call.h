// One call of a signed-in player.
//
//     BlockedUser BlockUser(Call& call, const std::string& userId) {
//         const User* user = call.store.Find<User>(userId);
//         if (!user) throw Refusal(FriendshipServiceResult::USER_NOT_FOUND);
//         ...
//         return own.blockedUsers.At(userId);
//     }
//
// What it takes and returns is said by the call's row in src/shared/records/calls; Served.h says how. A call
// is one transaction: whatever it throws, nothing has changed.
#pragma once

#include <string>

#include "src/server/Served.h"
#include "src/server/Server.h"

namespace Brastel {

struct Call {
    Server& server;
    Store& store;
    const std::string userId;
    const DateTime now;
    const std::string key = "";  // the same when the client repeats it, as it got no answer

    // The caller's own records.
    User& EditUser() const { return store.Edit<User>(userId); }
    const User& GetUser() const { return store.Get<User>(userId); }
    UserInventory& EditInventory() const { return store.Edit<UserInventory>(userId); }
    const UserInventory& GetInventory() const { return store.Get<UserInventory>(userId); }
    UserRoom& EditRoom() const { return store.Edit<UserRoom>(userId); }
    const UserRoom& GetRoom() const { return store.Get<UserRoom>(userId); }

    bool IsBanned() const;  // from playing
};

// The code is the service's for a banned caller.
template <class Code>
void RequireNoBan(const Call& call, Code code, int status = 400) {
    if (call.IsBanned()) throw Refusal(code, status);
}

// Takes the price out of the purse, or refuses with the code when it holds too little.
template <class Code>
void Spend(int& purse, int price, Code tooLittle) {
    if (purse < price) throw Refusal(tooLittle);
    purse -= price;
}

}
