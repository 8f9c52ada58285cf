// Races that never took place, to look at the screens that show them without a match server.
#pragma once

#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"

namespace Brastel {

namespace TeamRaceTestData {

TeamRace GetTeamRaceFromMenu();  // just begun

}

namespace RoundsRaceTestData {

// A rated one of two rounds: 1 its first round, 2 the end of that, 3 the second, 4 its end, 5 the result.
RoundsRace GetRoundsRace(int stage);

// How a duel of two teams has ended for the first of them.
float GetDuelScore(int position, int opponentPosition);  // 1 won, 0.5 drawn, 0 lost
int GetDuelIndex(int position, int opponentPosition);    // 0 won, 1 lost, 2 drawn

}
}
