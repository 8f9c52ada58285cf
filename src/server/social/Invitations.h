// Invitations to groups and lobbies. They wait in the other player's room, one for each group or lobby.
#pragma once

#include "src/server/Call.h"

namespace Brastel {

// The client offers one for 300 seconds and gives 15 to answer.
inline constexpr TimeSpan INVITATIONS_LAST = TimeSpan::FromSeconds(330);
inline constexpr TimeSpan BEFORE_NEXT_INVITATION = TimeSpan::FromSeconds(30);

// Also those that a clock has dated which was ahead by mistake.
template <class T>
void DropOldInvitations(OrderedMap<std::string, T>& invitations, DateTime now) {
    for (const auto& [id, invitation] : invitations) {
        const DateTime date = invitation.date;
        if (now - date > INVITATIONS_LAST || date - now > INVITATIONS_LAST) invitations.Remove(id);
    }
}

template <class T>
bool IsInvited(const OrderedMap<std::string, T>& invitations, const std::string& id, DateTime now) {
    const T* invitation = invitations.Find(id);
    return invitation && now - invitation->date <= INVITATIONS_LAST;
}

// A second one replaces the first, with a new date: the client offers each date only once. The codes are
// those for a first one that is too young, and for too many of them.
template <class T, class Code>
void Invite(
    Call& call, OrderedMap<std::string, T>& invitations, const std::string& id, size_t most, Code tooEarly,
    Code tooMany) {
    DropOldInvitations(invitations, call.now);
    const T* old = invitations.Find(id);
    if (old && call.now - old->date < BEFORE_NEXT_INVITATION) throw Refusal(tooEarly);
    if (!old && invitations.Count() >= most) throw Refusal(tooMany);
    invitations.Set(id, {id, call.userId, call.GetUser().displayName, call.server.clock.Stamp()});
}

// Whether it was there and the others should hear of it. If there was none the room isn't written: clients
// reject old ones at every change of it and would never stop.
template <class T>
bool Reject(Call& call, OrderedMap<std::string, T> UserRoom::* invitations, const std::string& id) {
    const T* old = (call.GetRoom().*invitations).Find(id);
    if (!old) return false;
    const bool wasActive = call.now - old->date < TimeSpan::FromSeconds(300);
    (call.EditRoom().*invitations).Remove(id);
    return wasActive;
}

}
