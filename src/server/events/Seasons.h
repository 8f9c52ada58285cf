// The seasons of the trophies, the duels and the teams of two: they share numbers and dates.
#pragma once

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Makes the first one, and the next when one is over.
void RunSeasons(Server& server);
// Brings a player from a past season into the running one.
void StartSeasonFor(Server& server, User& user, UserInventory& inventory);
// Some of those who haven't been seen since; again and again.
void StartSeasonForOthers(Server& server);

}
