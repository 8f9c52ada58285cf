// The seasons of the trophies, the duels and the teams of two: they share numbers and dates.
#pragma once

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Makes the first one, and the next when one is over.
void RunSeasons(Server& server);
// Brings a player or a club from an earlier season into the running one.
void StartSeasonFor(Server& server, User& user, UserInventory& inventory);
void StartSeasonFor(Server& server, Club& club);
// Some of those who haven't been seen since. False once all are there.
bool StartSeasonForOthers(Server& server);

}
