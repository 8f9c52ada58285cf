// Friends: both players' records change together.
#include "src/shared/records/calls/FriendshipCalls.h"
#include "src/server/Call.h"
#include "src/server/players/Players.h"

namespace Brastel {

namespace {

using enum FriendshipServiceResult;

constexpr size_t MOST_FRIENDS = 100, MOST_REQUESTS = 50, MOST_BLOCKED = 500;

// Somebody else, whether they exist or not.
void RequireOther(const Call& call, const std::string& userId) {
    Require(!userId.empty() && userId != call.userId);
}

UserFriendship& EditOwn(const Call& call) { return call.store.Edit<UserFriendship>(call.userId); }

// The values are filled in by position, so T has to declare name, club name, icon, skin and date
// in this order. They are copies and don't follow later changes of the user by themselves.
template <class T>
T CopyOf(const User& user, DateTime date) {
    return {user.displayName, user.clubName, user.playerIcon, user.skin, date};
}

// Whatever stands between them, on one side.
void Forget(UserFriendship& friendship, const std::string& userId) {
    friendship.friends.Remove(userId);
    friendship.requests.Remove(userId);
    friendship.invitations.Remove(userId);
}

// An invitation carries its sender's id, so an invitation to the same group or lobby from somebody
// else stays.
void TakeBackInvitations(UserRoom& room, const std::string& userId) {
    for (const auto& [groupId, invitation] : room.groupInvitations) {
        if (invitation.userId == userId) room.groupInvitations.Remove(groupId);
    }
    for (const auto& [lobbyId, invitation] : room.lobbyInvitations) {
        if (invitation.userId == userId) room.lobbyInvitations.Remove(lobbyId);
    }
}

// Clears friendship, request and invitation on both sides, whichever there is. The other record is
// touched only if it exists, so an unknown id is harmless.
void Part(const Call& call, const std::string& otherId) {
    Forget(EditOwn(call), otherId);
    if (call.store.Find<UserFriendship>(otherId)) {
        Forget(call.store.Edit<UserFriendship>(otherId), call.userId);
    }
}

// One of them.
using RequestOrFriendship = std::tuple<const FriendRequest*, const Friendship*>;

RequestOrFriendship AddFriend(Call& call, const std::string& otherId) {
    RequireOther(call, otherId);
    const auto& before = call.store.Get<UserFriendship>(call.userId);
    // Asking again returns what is already there, with its old date. This comes before the ban
    // check, so a repeated call gets the same answer even from a player banned since.
    if (const Friendship* old = before.friends.Find(otherId)) return {nullptr, old};
    if (const FriendRequest* old = before.requests.Find(otherId)) return {old, nullptr};
    RequireNoBan(call, USER_BANNED);
    const User* user = call.store.Find<User>(otherId);
    if (!user) throw Refusal(USER_NOT_FOUND);
    if (call.store.Get<UserFriendship>(otherId).blockedUsers.Has(call.userId)) throw Refusal(BLOCKED_BY_USER);

    UserFriendship &own = EditOwn(call), &other = call.store.Edit<UserFriendship>(otherId);
    own.blockedUsers.Remove(otherId);
    // Both sides need a free place even for a mere request: with 99 friends it goes through, with
    // 100 it is refused.
    if (own.friends.Count() >= MOST_FRIENDS) throw Refusal(YOU_REACHED_MAX_FRIENDS);
    if (other.friends.Count() >= MOST_FRIENDS) throw Refusal(USER_REACHED_MAX_FRIENDS);
    const DateTime date = call.server.clock.Stamp();
    if (own.invitations.Has(otherId)) {  // both have asked: that is a friendship
        // The other's request and its mirror among the own invitations are cleared first, so that
        // nobody is friend and applicant at once.
        Forget(own, otherId);
        Forget(other, call.userId);
        own.friends.Set(otherId, CopyOf<Friendship>(*user, date));
        other.friends.Set(call.userId, CopyOf<Friendship>(call.GetUser(), date));
        return {nullptr, &own.friends.At(otherId)};
    }
    // The limits on open requests come after the mutual case, which makes their number smaller and
    // so needn't be held up by them.
    if (own.requests.Count() >= MOST_REQUESTS) throw Refusal(YOU_SENT_TOO_MANY_FRIEND_REQUESTS);
    if (other.invitations.Count() >= MOST_REQUESTS) throw Refusal(USER_RECEIVED_TOO_MANY_FRIEND_REQUESTS);
    own.requests.Set(otherId, CopyOf<FriendRequest>(*user, date));
    other.invitations.Set(call.userId, CopyOf<FriendInvitation>(call.GetUser(), date));
    return {&own.requests.At(otherId), nullptr};
}

// Also withdraws a request or declines one, since Part clears these along with the friendship.
void RemoveFriend(Call& call, const std::string& otherId) {
    RequireOther(call, otherId);
    Part(call, otherId);
}

BlockedUser BlockUser(Call& call, const std::string& otherId) {
    RequireOther(call, otherId);
    const User* user = call.store.Find<User>(otherId);
    if (!user) throw Refusal(USER_NOT_FOUND);
    UserFriendship& own = EditOwn(call);
    // Blocking somebody twice keeps the first date and name, and isn't refused when the list is
    // full.
    if (!own.blockedUsers.Has(otherId)) {
        Require(own.blockedUsers.Count() < MOST_BLOCKED);
        own.blockedUsers.Set(otherId, {user->displayName, call.now});
    }
    // Part leaves blockedUsers alone, so the entry made above is still there to be returned.
    Part(call, otherId);
    // Each room holds what the other player has sent, so both have to be searched.
    TakeBackInvitations(call.EditRoom(), otherId);
    TakeBackInvitations(call.store.Edit<UserRoom>(otherId), call.userId);
    return own.blockedUsers.At(otherId);
}

// Lifts just the block; the friendship and requests that BlockUser cleared don't come back.
void UnblockUser(Call& call, const std::string& otherId) {
    RequireOther(call, otherId);
    EditOwn(call).blockedUsers.Remove(otherId);
}

}

void AddFriendshipCalls(Routes& routes) {
    using Calls = FriendshipCalls<Served>;
    routes.Add(Calls::AddFriend, AddFriend);
    routes.Add(Calls::RemoveFriend, RemoveFriend);
    routes.Add(Calls::BlockUser, BlockUser);
    routes.Add(Calls::UnblockUser, UnblockUser);
}

}
