// Groups: players who queue together. One of them leads.
#include "src/shared/records/calls/GroupCalls.h"
#include "src/server/Call.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/social/Invitations.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

using enum GroupServiceResult;

constexpr size_t MOST_MEMBERS = 8;

// The room may still name a group that no longer exists. That counts as having none, so callers
// get a real group or the call ends here.
const Group& GetOwn(const Call& call) {
    const std::string& id = call.GetRoom().groupId;
    const Group* group = id.empty() ? nullptr : call.store.Find<Group>(id);
    if (!group) throw Refusal(NOT_IN_GROUP);
    return *group;
}

void RequireLeader(const Call& call, const Group& group) {
    const GroupMember* leader = group.GetLeader();
    if (!leader || leader->id != call.userId) throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
}

void RequireNoBan(const Call& call) { RequireNoBan(call, INSUFFICIENT_PERMISSIONS, 403); }

// Who is alone in a group counts as in none: two friends who invite each other at once get together.
bool HasCompany(Store& store, const std::string& userId) {
    const std::string& id = store.Get<UserRoom>(userId).groupId;
    const Group* group = id.empty() ? nullptr : store.Find<Group>(id);
    return group && group->members.size() > 1;
}

// Once a race id is set the wait is over, even though the queue type may still be there.
bool IsWaiting(const UserRoom& room) { return room.queueType != QueueType::NONE && room.raceId.empty(); }

// Filled in by position, so the order must match GroupMember. The leader mark isn't set here;
// CreateGroup adds it for the founder.
GroupMember MemberOf(const User& user) {
    return {user.id, user.displayName, user.country, user.clubName, user.playerIcon, user.skin};
}

// Three cases: a player with company is refused, one alone in an existing group keeps it and
// nothing changes, and one whose group id leads nowhere gets a new group.
void CreateGroup(Call& call) {
    if (HasCompany(call.store, call.userId)) throw Refusal(YOU_ARE_ALREADY_IN_GROUP);
    const std::string& old = call.GetRoom().groupId;
    if (!old.empty() && call.store.Find<Group>(old)) return;
    RequireNoBan(call);
    if (IsWaiting(call.GetRoom())) throw Refusal(GROUP_IN_QUEUE);
    Group group;
    group.id = MakeId();
    group.creationDate = call.now;
    group.members.push_back(MemberOf(call.GetUser()));
    group.members[0].leader = true;
    call.EditRoom().groupId = group.id;
    call.store.Make<Group>(group.id, group);
}

void JoinGroup(Call& call, const std::string& groupId) {
    Require(!groupId.empty());
    // A repeated call succeeds quietly. It has to be tested before the invitation, which the first
    // call has already cleared.
    if (call.GetRoom().groupId == groupId && call.store.Find<Group>(groupId)) return;
    RequireNoBan(call);
    const Group* group = call.store.Find<Group>(groupId);
    if (!group) throw Refusal(GROUP_NOT_FOUND);
    if (!IsInvited(call.GetRoom().groupInvitations, groupId, call.now)) throw Refusal(INVITATION_NOT_FOUND);
    if (HasCompany(call.store, call.userId)) throw Refusal(YOU_ARE_ALREADY_IN_GROUP);
    if (group->queueType != QueueType::NONE) throw Refusal(GROUP_IN_QUEUE);
    // A group of 7 takes in an eighth, a group of 8 nobody.
    Require(group->members.size() < MOST_MEMBERS);
    // Queue and old group are left only after every check has passed, so a refused player loses
    // neither. Since HasCompany was false, the old group can't hold anybody else.
    if (IsWaiting(call.GetRoom())) LeaveQueue(call.server, call.userId);
    LeaveGroup(call.server, call.userId);
    Group& entered = call.store.Edit<Group>(groupId);
    entered.members.push_back(MemberOf(call.GetUser()));
    AddEvent(call.server, entered, GroupEventType::USER_JOINED, DescribeUser(call.GetUser()));
    UserRoom& room = call.EditRoom();
    room.groupId = groupId;
    // Invitations to other groups go as well, not just the one that was accepted.
    room.groupInvitations.Clear();
}

void RejectGroupInvitation(Call& call, const std::string& groupId) {
    // Reject comes first so that the invitation is removed even when the group is gone. The group
    // hears of it only while it still exists and the invitation was young enough, under 300
    // seconds.
    if (Reject(call, &UserRoom::groupInvitations, groupId) && call.store.Find<Group>(groupId)) {
        AddEvent(
            call.server, call.store.Edit<Group>(groupId), GroupEventType::USER_REJECTED_INVITATION,
            DescribeUser(call.GetUser()));
    }
}

void InviteUserToGroup(Call& call, const std::string& otherId) {
    Require(otherId != call.userId && call.store.Find<User>(otherId));
    const Group& group = GetOwn(call);
    RequireNoBan(call);
    RequireLeader(call, group);
    // Must come before the friendship test: blocking also ends the friendship, so a blocked player
    // would otherwise just be told NOT_YOUR_FRIEND.
    if (call.store.Get<UserFriendship>(otherId).blockedUsers.Has(call.userId)) throw Refusal(BLOCKED_BY_USER);
    if (!call.store.Get<UserFriendship>(call.userId).friends.Has(otherId)) throw Refusal(NOT_YOUR_FRIEND);
    const bool isMember = FindBy(group.members, &GroupMember::id, otherId);
    if (isMember || HasCompany(call.store, otherId)) throw Refusal(USER_ALREADY_IN_GROUP);
    // Open invitations don't count as members, so more can be out than there are places. JoinGroup
    // checks the size again for that reason.
    Require(group.members.size() < MOST_MEMBERS);
    // Throws if the invitation comes too early or there are too many, so the event below tells the
    // group only of those that were really sent.
    Invite(
        call, call.store.Edit<UserRoom>(otherId).groupInvitations, group.id, Constants::MAX_GROUP_INVITATIONS,
        INVITATION_ALREADY_SENT, USER_RECEIVED_TOO_MANY_INVITATIONS);
    AddEvent(
        call.server, call.store.Edit<Group>(group.id), GroupEventType::USER_INVITED,
        DescribeUser(call.store.Get<User>(otherId)));
}

void RemoveUserFromGroup(Call& call, const std::string& memberId) {
    Require(memberId != call.userId);
    const Group& group = GetOwn(call);
    // Somebody who is already gone is no error, so removing the same member twice does no harm.
    // Leaving oneself goes through LeaveGroup instead.
    if (!FindBy(group.members, &GroupMember::id, memberId)) return;
    RequireNoBan(call);
    RequireLeader(call, group);
    LeaveGroup(call.server, memberId, GroupEventType::USER_REMOVED);
}

void SetGroupLeader(Call& call, const std::string& memberId) {
    const Group& group = GetOwn(call);
    const GroupMember* leader = group.GetLeader();
    // Naming the present leader changes nothing and is allowed to any member. It also catches a
    // leader who names themselves, so the next line refuses only other members who want the lead.
    if (leader && leader->id == memberId) return;
    Require(memberId != call.userId);
    RequireNoBan(call);
    RequireLeader(call, group);
    if (!FindBy(group.members, &GroupMember::id, memberId)) throw Refusal(MEMBER_NOT_FOUND);
    SetLeader(call.server, call.store.Edit<Group>(group.id), memberId);
}

// Any member may write, so the leader isn't asked for. What goes to the group is the text that
// ReadChatMessage returns, not the message as it came in.
void SendGroupChatMessage(Call& call, const std::string& message) {
    const std::string text = ReadChatMessage(call, message);
    const Group& group = GetOwn(call);
    RequireNoBan(call);
    AddEvent(
        call.server, call.store.Edit<Group>(group.id), GroupEventType::CHAT,
        DescribeChat(call.GetUser(), text));
}

}

void AddGroupCalls(Routes& routes) {
    using Calls = GroupCalls<Served>;
    routes.Add(Calls::CreateGroup, CreateGroup);
    routes.Add(Calls::JoinGroup, JoinGroup);
    // LeaveGroup takes the server and a user id, because it also serves removals and changes of
    // group, so the call is unpacked here.
    routes.Add(Calls::LeaveGroup, [](Call& call) { LeaveGroup(call.server, call.userId); });
    routes.Add(Calls::RejectGroupInvitation, RejectGroupInvitation);
    routes.Add(Calls::InviteUserToGroup, InviteUserToGroup);
    routes.Add(Calls::RemoveUserFromGroup, RemoveUserFromGroup);
    routes.Add(Calls::SetGroupLeader, SetGroupLeader);
    routes.Add(Calls::SendGroupChatMessage, SendGroupChatMessage);
}

}
