/*
 * Finds a player of the race by id, and gathers the unready ones from their listed ids. Both hand
 * out pointers instead of copies.
 */
#include "src/core/records/TeamSurvivalRace.h"

#include "src/core/records/RacePlayers.h"

namespace Brastel {

const TeamSurvivalRacePlayer* TeamSurvivalRace::GetPlayerWithId(int playerId) const {
    return FindBy(players, &TeamSurvivalRacePlayer::playerId, playerId);
}

std::vector<const TeamSurvivalRacePlayer*> TeamSurvivalRace::GetUnreadyPlayers() const {
    std::vector<const TeamSurvivalRacePlayer*> unready;
    CollectUnready(players, unreadyPlayerIds, unready);
    return unready;
}

}
