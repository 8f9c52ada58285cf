/*
 * Finds players by their number and lists those who weren't ready. All players form one team, so a
 * single flat list is searched.
 */
#include "src/shared/records/match/TeamSurvivalRace.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RacePlayers.h"

namespace Brastel {

COMPILE_JSON(TeamSurvivalRace)

const TeamSurvivalRacePlayer* TeamSurvivalRace::GetPlayerWithId(int playerId) const {
    return FindBy(players, &TeamSurvivalRacePlayer::playerId, playerId);
}

std::vector<const TeamSurvivalRacePlayer*> TeamSurvivalRace::GetUnreadyPlayers() const {
    std::vector<const TeamSurvivalRacePlayer*> unready;
    // Stores addresses of elements in players; changing that list can leave them dangling.
    CollectUnready(players, unreadyPlayerIds, unready);
    return unready;
}

}
