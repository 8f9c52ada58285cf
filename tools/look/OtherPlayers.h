// Other players for a server that has none: with their levels, runs, clubs and places in the rankings, so
// that lists show what they are for.
#pragma once

namespace Brastel {

class Server;
struct User;

// Within a transaction. The one who is known already has runs among theirs.
void AddOtherPlayers(Server& server, const User& known);

}
