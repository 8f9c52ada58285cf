// Other players for a server that has none: with their levels, runs, clubs and places in the rankings, so
// that lists show what they are for.
#pragma once

namespace Brastel {

class Server;
struct User;

// Both within a transaction.
void StartThirdSeason(Server& server);  // before anybody signs in
// The one who is known already has runs among theirs.
void AddOtherPlayers(Server& server, const User& known);

}
