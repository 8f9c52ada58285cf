// A player's friends, friend requests and blocked players, each by the other player's user id.
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

struct Friendship {
    std::string displayName, clubName, playerIcon, skin;
    DateTime date;

    bool IsOnline() const { return false; }  // a friend's UserPresence tells
};
DESCRIBE(Friendship, displayName, clubName, playerIcon, skin, date)

struct FriendRequest {
    std::string displayName, clubName, playerIcon, skin;
    DateTime date;
};
DESCRIBE(FriendRequest, displayName, clubName, playerIcon, skin, date)

struct FriendInvitation {
    std::string displayName, clubName, playerIcon, skin;
    DateTime date;
};
DESCRIBE(FriendInvitation, displayName, clubName, playerIcon, skin, date)

struct BlockedUser {
    std::string displayName;
    DateTime date;
};
DESCRIBE(BlockedUser, displayName, date)

struct UserFriendship {
    std::string id;  // the player's own
    OrderedMap<std::string, Friendship> friends;
    OrderedMap<std::string, FriendRequest> requests;        // sent
    OrderedMap<std::string, FriendInvitation> invitations;  // received
    OrderedMap<std::string, BlockedUser> blockedUsers;
};
DESCRIBE(UserFriendship, id, friends, requests, invitations, blockedUsers)

}
