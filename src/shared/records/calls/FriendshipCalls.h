// Friends and blocked players.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct BlockedUser;
struct FriendRequest;
struct Friendship;

template <template <class...> class Side>
struct FriendshipCalls {
    template <class... Types>
    using Call = Side<FriendshipServiceResult, Types...>;

    // Answers with the request that now waits, or with the friendship when the other one had asked already.
    static constexpr Call<Takes<std::string>, std::shared_ptr<FriendRequest>, std::shared_ptr<Friendship>>
        AddFriend{"friendship/addFriend", {"invitedUserId"}, {Sometimes("request"), Sometimes("friendship")}};
    static constexpr Call<Takes<std::string>> RemoveFriend{"friendship/removeFriend", {"removedUserId"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<BlockedUser>> BlockUser{
        "friendship/blockUser", {"blockedUserId"}, {Sometimes("blockedUser")}};
    static constexpr Call<Takes<std::string>> UnblockUser{"friendship/unblockUser", {"unblockedUserId"}};
};

}
