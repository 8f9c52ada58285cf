// Other players around the one that brastel-look signs in with `--rich people`: friends, a group, a lobby, a
// club with its league, and somebody whom others have reported.
#pragma once

#include <string>

namespace Brastel {

class Server;

void AddPeople(Server& server, const std::string& userId);

// Where the player waits for others, they come: their group and another pair.
void FollowIntoQueue(Server& server, const std::string& userId);
void FollowIntoCup(Server& server, const std::string& userId, const std::string& cupId);

}
