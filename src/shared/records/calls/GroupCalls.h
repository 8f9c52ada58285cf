// Parties of friends who queue together. They themselves come as live values; these calls only change them.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes the party calls once as typed constants, with argument names in the same order as the
// types in Takes, so that any template put in for Side works from one table.
template <template <class...> class Side>
struct GroupCalls {
    template <class... Types>
    using Call = Side<GroupServiceResult, Types...>;

    static constexpr Call<Takes<>> CreateGroup{"group/createGroup"};
    static constexpr Call<Takes<std::string>> JoinGroup{"group/joinGroup", {"groupId"}};
    // Takes no group id, unlike joining and rejecting, so the caller can't say here which group is
    // meant.
    static constexpr Call<Takes<>> LeaveGroup{"group/leaveGroup"};
    static constexpr Call<Takes<std::string>> RejectGroupInvitation{
        "group/rejectGroupInvitation", {"groupId"}};
    static constexpr Call<Takes<std::string>> InviteUserToGroup{"group/inviteUserToGroup", {"invitedUserId"}};
    static constexpr Call<Takes<std::string>> RemoveUserFromGroup{
        "group/removeUserFromGroup", {"memberUserId"}};
    static constexpr Call<Takes<std::string>> SetGroupLeader{"group/setGroupLeader", {"memberUserId"}};
    static constexpr Call<Takes<std::string>> SendGroupChatMessage{"group/sendGroupChatMessage", {"text"}};
};

}
