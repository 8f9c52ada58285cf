/*
 * Answers questions about a race whose players are nested in teams. Lookups walk the teams in
 * order and the shared helpers handle the players of each. The remaining time belongs to the
 * current phase, not to the whole race.
 */
#include "src/shared/records/match/RoundsRace.h"

#include <numeric>

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RacePlayers.h"

namespace Brastel {

COMPILE_JSON(RoundsRace)

int RoundsRaceTeam::GetPoints() const {
    int sum = 0;
    // The running sum is passed on from player to player: points of {3, 1} and {2, 0} make 6.
    for (const RoundsRacePlayer& player : players) {
        sum = std::accumulate(player.points.begin(), player.points.end(), sum);
    }
    return sum;
}

const RoundsRacePlayer* RoundsRace::GetPlayerWithId(int playerId) const {
    for (const RoundsRaceTeam& team : teams) {
        // The first match ends the search, so player numbers have to be unique across the teams,
        // not just within one.
        if (auto* player = FindBy(team.players, &RoundsRacePlayer::playerId, playerId)) return player;
    }
    return nullptr;
}

const RoundsRaceTeam* RoundsRace::GetTeamWithId(int teamId) const {
    return FindBy(teams, &RoundsRaceTeam::id, teamId);
}

std::vector<const RoundsRacePlayer*> RoundsRace::GetUnreadyPlayers() const {
    std::vector<const RoundsRacePlayer*> unready;
    // Each call appends, so the result keeps the order of the teams.
    for (const RoundsRaceTeam& team : teams) CollectUnready(team.players, unreadyPlayerIds, unready);
    return unready;
}

int64_t RoundsRace::GetBestTime() const {
    int64_t best = 0;
    // A team without times yields 0, which BetterTime ignores: 0, 61000 and 59500 give 59500.
    for (const RoundsRaceTeam& team : teams) best = BetterTime(best, BestTimeOf(team.players));
    return best;
}

int64_t RoundsRace::GetRemainingTimeMillis(float offsetSeconds, DateTime now) const {
    if (state == RoundsRaceState::ROUND) {
        // Both timed phases count from the last change of state, which is why one date serves
        // every round.
        return RemainingMillis(maxRoundDurationSeconds, stateChangeDate, offsetSeconds, now);
    }
    if (state == RoundsRaceState::ROUND_END) {
        return RemainingMillis(roundEndDurationSeconds, stateChangeDate, offsetSeconds, now);
    }
    // The other states have no countdown, STARTING included.
    return 0;
}

}
