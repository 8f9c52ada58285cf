// What changes for the player with the club: who has joined or founded one, and who has none any more.
#pragma once

#include <functional>
#include <string>

#include "src/client/session/WhenAnswered.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

struct UserClub;

namespace ClubMembership {

// The requests and invitations of all clubs are settled by it.
void Enter(const UserClub& userClub, const std::string& clubName);
void Leave();
// The club tab starts anew, if it is still the open one when it has closed.
void ReopenPanel();

// A club may have let the player in while the game ran: then the club tab shows it, else comes `otherwise`.
void LookForClub(std::function<void()> otherwise = nullptr);

// As WhenAnswered, for the ways into a club. Whoever is in one already is led there.
template <class Then>
auto WhenEntered(std::function<void()> retry, Then then) {
    return WhileCovered(
        [retry = std::move(retry), then = std::move(then)](ClubServiceResult result, auto... answers) {
            if (result == ClubServiceResult::SUCCESS) return then(std::move(answers)...);
            const auto tell = [=] { ShowProblem(result, retry); };
            result == ClubServiceResult::YOU_ALREADY_HAVE_CLUB ? LookForClub(tell) : tell();
        });
}

}
}
