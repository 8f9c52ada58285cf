// What the lists of a club tell of its members and of those who want to be members, and what its officers can
// do with them.
#pragma once

#include <vector>

#include "src/client/session/social/PlayerItem.h"

namespace Brastel {

struct ClubData;

namespace ClubPeople {

// Those with the most trophies first. Of another club than the player's own they have no menu and no
// presence.
std::vector<PlayerItemData> GetMembers(const std::vector<User>& members, bool isOwnClub);
// The oldest first.
std::vector<PlayerItemData> GetRequests(const ClubData& clubData);
std::vector<PlayerItemData> GetInvitations(const ClubData& clubData);

}
}
