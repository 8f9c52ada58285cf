/*
 * Turns the records of friends, invitations, requests, blocked users and group members into rows
 * for the lists. MakeRow fills in the player, and the Get functions add what their own list needs:
 * a presence, the age of the entry, the mark of the leader or a menu. Menus are handed over as
 * functions, so GetFriendOptions and GetMemberOptions read the session when they are called, not
 * when the row is made. Their callbacks call the group and lobby services and report with a toast.
 */
#include "src/features/friends/FriendRows.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/GroupService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel::FriendRows {

namespace {

// --- Actions ----------------------------------------------------------------------------------------------

auto ThenToast(const char* key) {
    // The key is captured as a bare pointer and read when the answer comes, so it has to outlive
    // the call; string literals do.
    return WhenAnswered(nullptr, [key] { ShowToast(key); });
}

void DoInviteToGroup(const std::string& userId) {
    GroupService::InviteUserToGroup(userId, ThenToast("invitation_sent"));
}

// The group that is made for it stays when the invitation fails.
void InviteToGroup(const std::string& userId) {
    const auto& room = Session().UserRoom;
    // Without a room or with an empty groupId there is no group yet, so one is created and the
    // invitation waits for that answer.
    if (room && !room->groupId.empty()) return DoInviteToGroup(userId);
    // The capture copies userId, because the reference may be gone when the answer comes.
    GroupService::CreateGroup(WhenAnswered(nullptr, [=] { DoInviteToGroup(userId); }));
}

void InviteToLobby(const std::string& userId) {
    const auto& lobby = Session().Lobby;
    if (!lobby) return;
    // Checked at the tap, since the lobby may have filled up after the menu was built: 4 members
    // with a maximum of 4 give the toast and no call.
    if (int(lobby->members.size()) >= lobby->maxMemberCount) {
        return ShowToast("lobby_full");
    }
    LobbyService::InviteUserToLobby(userId, ThenToast("invitation_sent"));
}

// --- Menus ------------------------------------------------------------------------------------------------

TooltipBuilder::Options GetFriendOptions(const std::string& userId) {
    const DataController& data = Session();
    const auto isIn = [&](const auto& members) {
        return std::ranges::any_of(members, [&](const auto& member) { return member.id == userId; });
    };
    TooltipBuilder::Options options;
    const bool hasGroup = data.UserRoom && !data.UserRoom->groupId.empty();
    // Without a group the option is offered, as InviteToGroup then makes one. Within a group it
    // takes a loaded Group record, the leader's role and a player who is not a member yet.
    if (!hasGroup || (data.Group && data.IsGroupLeader() && !isIn(data.Group->members))) {
        options.push_back({.key = "invite_to_group", .callback = [=] { InviteToGroup(userId); }});
    }
    const bool hasLobby = data.UserRoom && !data.UserRoom->lobbyId.empty() && data.Lobby;
    if (hasLobby && !isIn(data.Lobby->members)) {
        options.push_back({.key = "invite_to_lobby", .callback = [=] { InviteToLobby(userId); }});
    }
    return options;
}

TooltipBuilder::Options GetMemberOptions(const std::string& userId) {
    const DataController& data = Session();
    // Only the leader gets a menu, and not on their own row. User is read unchecked, so it must be
    // loaded by then.
    if (userId == data.User->id || !data.IsGroupLeader()) return {};
    return {
        {.key = "set_as_leader",
         .callback = [=] { GroupService::SetGroupLeader(userId, ThenToast("set_as_leader_success")); }},
        {.key = "remove_from_group",
         .callback = [=] { GroupService::RemoveUserFromGroup(userId, ThenToast("remove_user_success")); }}};
}

// --- Rows -------------------------------------------------------------------------------------------------

template <class Entry>
PlayerItemData MakeRow(const std::string& userId, const Entry& entry) {
    PlayerItemData row;
    row.user.id = userId;
    row.user.displayName = entry.displayName;
    // Entries without a skin give just the id and the name; those that have one must have clubName
    // and playerIcon as well.
    if constexpr (requires { entry.skin; }) {
        row.user.clubName = entry.clubName;
        row.user.playerIcon = entry.playerIcon;
        row.user.skin = entry.skin;
    }
    return row;
}

template <class Entries>
std::vector<PlayerItemData> GetDated(const Entries& entries) {
    std::vector<PlayerItemData> rows;
    for (const auto& [userId, entry] : entries) {
        rows.push_back(MakeRow(userId, entry));
        rows.back().line = StringUtils::GetAgoString(entry.date, ServerTime::Now());
    }
    return rows;
}

bool IsOnline(const std::string& userId) {
    // A player without a known presence counts as offline.
    const UserPresence* presence = Session().UserPresences.Find(userId);
    return presence && presence->state != PresenceState::OFFLINE;
}

}

std::vector<PlayerItemData> GetFriends() {
    std::vector<PlayerItemData> rows;
    const auto& friendship = Session().UserFriendship;
    if (!friendship) return rows;
    for (const auto& [userId, entry] : friendship->friends) {
        rows.push_back(MakeRow(userId, entry));
        rows.back().showsPresence = true;
        // The id is copied into the function, which outlives this loop over the live record.
        rows.back().options = [userId = userId] { return GetFriendOptions(userId); };
    }
    // Presence decides first and the name only between equals: offline Ann, online Zed and online
    // Bob become Bob, Zed, Ann. Being stable, the sort leaves full ties in the order of the
    // record.
    std::ranges::stable_sort(rows, [](const PlayerItemData& a, const PlayerItemData& b) {
        const bool isOnline = IsOnline(a.user.id);
        if (isOnline != IsOnline(b.user.id)) return isOnline;
        return IsBefore(a.user.displayName, b.user.displayName);
    });
    return rows;
}

std::vector<PlayerItemData> GetInvitations(const UserFriendship& friendship) {
    return GetDated(friendship.invitations);
}
std::vector<PlayerItemData> GetRequests(const UserFriendship& friendship) {
    return GetDated(friendship.requests);
}
std::vector<PlayerItemData> GetBlockedUsers(const UserFriendship& friendship) {
    return GetDated(friendship.blockedUsers);
}

std::vector<PlayerItemData> GetGroupMembers() {
    std::vector<PlayerItemData> rows;
    const auto& group = Session().Group;
    if (!group) return rows;
    // Members keep the order of the group record; the leader is marked, not moved.
    for (const GroupMember& member : group->members) {
        rows.push_back(MakeRow(member.id, member));
        rows.back().isLeader = member.leader;
        rows.back().options = [userId = member.id] { return GetMemberOptions(userId); };
    }
    return rows;
}

}
