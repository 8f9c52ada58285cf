// What the lists of friends, requests and the group tell of each player, and what one can do there.
#pragma once

#include <string>
#include <vector>

#include "src/client/session/social/PlayerItem.h"

namespace Brastel {

struct GroupMember;
struct UserFriendship;

namespace FriendRows {

// Those who are online first, then by name.
std::vector<PlayerItemData> GetFriends();
std::vector<PlayerItemData> GetInvitations(const UserFriendship& friendship);  // that the player received
std::vector<PlayerItemData> GetRequests(const UserFriendship& friendship);     // that the player sent
std::vector<PlayerItemData> GetBlockedUsers(const UserFriendship& friendship);
std::vector<PlayerItemData> GetGroupMembers();

}
}
