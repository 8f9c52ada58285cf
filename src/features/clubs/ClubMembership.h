// What changes for the player with the club: who has joined or founded one, and who has none any more.
#pragma once

#include <string>

namespace Brastel {

struct UserClub;

namespace ClubMembership {

// The requests and invitations of all clubs are settled by it.
void Enter(const UserClub& userClub, const std::string& clubName);
void Leave();
// The club tab starts anew, if it is still the open one when it has closed.
void ReopenPanel();

}
}
