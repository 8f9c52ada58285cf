// One call of a signed-in player, and how it is refused.
//
//     Json BlockUser(Call& call) {
//         const std::string id = call.Get<std::string>("blockedUserId");
//         const User* user = call.store.Find<User>(id);
//         if (!user) throw Refusal(FriendshipServiceResult::USER_NOT_FOUND);
//         ...
//         return Json::Record({{"blockedUser", ToJson(blocked)}});
//     }
//
// A call is one transaction: whatever it throws, nothing has changed.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"

namespace Brastel {

// The client reads the code as a value of the called service's enumeration.
class Refusal : public Error {
public:
    explicit Refusal(std::string_view code, int status = 400, std::string text = "")
        : Error(std::string(code)), status(status), text(std::move(text)) {}
    template <DescribedEnum T>
    explicit Refusal(T code, int status = 400, std::string text = "")
        : Refusal(EnumName(code), status, std::move(text)) {}
    std::string_view TypeName() const override { return "Refusal"; }

    int status;
    std::string text;  // for the few answers that explain themselves, as "error"
};

// What is missing, of a wrong type, out of range or in no catalogue.
inline Refusal InvalidData() { return Refusal("INVALID_DATA"); }
inline void Require(bool isValid) {
    if (!isValid) throw InvalidData();
}

struct Call {
    Server& server;
    Store& store;
    const std::string userId;
    const Json& data;        // the body; an empty record without one
    const std::string host;  // by which the caller reaches the server
    const DateTime now;

    // A member of the body. What lacks or doesn't fit refuses the call.
    template <class T>
    T Get(std::string_view name) const {
        try {
            return FromJson<T>(data[name]);
        } catch (const Error&) {
            throw InvalidData();
        }
    }
    std::string Text(std::string_view name) const { return Get<std::string>(name); }  // null reads as empty

    // The caller's own records.
    User& EditUser() const { return store.Edit<User>(userId); }
    const User& GetUser() const { return store.Get<User>(userId); }
    UserInventory& EditInventory() const { return store.Edit<UserInventory>(userId); }
    const UserInventory& GetInventory() const { return store.Get<UserInventory>(userId); }
    UserRoom& EditRoom() const { return store.Edit<UserRoom>(userId); }
    const UserRoom& GetRoom() const { return store.Get<UserRoom>(userId); }
};

}
