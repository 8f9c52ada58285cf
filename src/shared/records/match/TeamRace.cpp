/*
 * Answers questions about a race of two levels, teams and their players. Lookups and the best time
 * go through the teams in turn, while a team computes its own average and its count of players
 * without a place. The remaining time follows the state first and the clock only while the race
 * runs.
 */
#include "src/shared/records/match/TeamRace.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RacePlayers.h"

namespace Brastel {

COMPILE_JSON(TeamRace)

int TeamRaceTeam::GetDnfCount() const {
    // A negative position marks the player as unplaced; the time isn't consulted.
    return int(std::ranges::count_if(players, [](const auto& player) { return player.position < 0; }));
}

double TeamRaceTeam::GetAverageTimeMillis() const {
    double sum = 0;
    for (const TeamRacePlayer& player : players) {
        // Unplaced players are left out of the sum as well as the count: 60000, 62000 and one
        // without a place average 61000.
        if (player.position >= 0) sum += player.time;
    }
    int placed = int(players.size()) - GetDnfCount();
    // A team with nobody placed, or with no players, would divide by zero, so it gets 0. Callers
    // must not take that for the fastest average.
    return placed > 0 ? sum / placed : 0;
}

TeamRacePlayer* TeamRace::GetPlayerWithId(int playerId) {
    // Shares the search of the const overload. Without as_const the call would pick this overload
    // again and never end. Dropping const is allowed because this object isn't const here.
    return const_cast<TeamRacePlayer*>(std::as_const(*this).GetPlayerWithId(playerId));
}

const TeamRacePlayer* TeamRace::GetPlayerWithId(int playerId) const {
    for (const TeamRaceTeam& team : teams) {
        if (auto* player = FindBy(team.players, &TeamRacePlayer::playerId, playerId)) return player;
    }
    return nullptr;
}

const TeamRaceTeam* TeamRace::GetTeamWithId(int teamId) const {
    return FindBy(teams, &TeamRaceTeam::id, teamId);
}

std::vector<const TeamRacePlayer*> TeamRace::GetUnreadyPlayers() const {
    std::vector<const TeamRacePlayer*> unready;
    for (const TeamRaceTeam& team : teams) CollectUnready(team.players, unreadyPlayerIds, unready);
    return unready;
}

int64_t TeamRace::GetBestTime() const {
    int64_t best = 0;
    // Starts from 0, meaning no time yet, and stays there when no team has one.
    for (const TeamRaceTeam& team : teams) best = BetterTime(best, BestTimeOf(team.players));
    return best;
}

int64_t TeamRace::GetRemainingTimeMillis(float offsetSeconds, DateTime now) const {
    // Before the start the full length is shown, as startDate isn't used yet.
    if (state == TeamRaceState::STARTING) return int64_t(durationSeconds) * 1000;
    if (state != TeamRaceState::RUNNING) return 0;
    return RemainingMillis(durationSeconds, startDate, offsetSeconds, now);
}

}
