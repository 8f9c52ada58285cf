/*
 * Makes badges with a new id and the server's time, and appends them to the player's record.
 */
#include "src/server/players/Badges.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

UserBadge MakeBadge(Server& server, const User& user, BadgeType type, Json data) {
    // Counted before the new badge is in the list: with two favourites it becomes the third, with
    // three it is none.
    const auto favorites = std::ranges::count_if(user.badges, &UserBadge::favorite);
    return {
        .id = MakeId(),
        .type = type,
        .date = server.clock.Now(),
        .favorite = favorites < Constants::MAX_FAVORITE_BADGES,
        .data = std::move(data)};
}

void AddBadge(Server& server, const std::string& userId, BadgeType type, Json data) {
    User& user = server.store.Edit<User>(userId);
    user.badges.push_back(MakeBadge(server, user, type, std::move(data)));
}

}
