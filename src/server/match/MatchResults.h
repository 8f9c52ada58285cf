// What matches bring their players, worked out with the records' own functions and stored before anybody is
// told.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

class RunCutter;
class Server;
struct CupEvent;
struct Race;
struct RoundsRace;
struct TeamSurvivalRace;

// Each fills the results of the record's players. Races from lobbies bring nothing.
void StoreRace(Server& server, Race& race, const RunCutter& runs);

void ReadTeamRatings(Server& server, RoundsRace& race);
void StoreTeamDuel(Server& server, RoundsRace& race);

// `rewarded`: the users who have done their part.
void StoreTeamSurvivalRace(
    Server& server, TeamSurvivalRace& race, QueueType queueType, const std::vector<std::string>& rewarded,
    TimeSpan serverTime, bool isBehindPortal = false);

// Within a transaction: the winners of a division, best first, and at the end those of all.
void StoreCupDivision(Server& server, const CupEvent& event, int division, std::vector<CupPlayer>& winners);
void StoreCup(Server& server, const CupEvent& event, const OrderedMap<int, std::vector<CupPlayer>>& winners);

}
