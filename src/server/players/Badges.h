// The badges on players' profiles, as the server awards them.
#pragma once

#include <string>

#include "engine/data/Json.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

class Server;

// A new one: shown as a favourite while the player has fewer than three.
UserBadge MakeBadge(Server& server, const User& user, BadgeType type, Json data);
void AddBadge(Server& server, const std::string& userId, BadgeType type, Json data = Json::Record());

}
