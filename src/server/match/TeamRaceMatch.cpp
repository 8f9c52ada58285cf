/*
 * Sorts the players into teams when the match is made, and ranks players and teams anew whenever
 * TimedRace has taken in a better time.
 */
#include "src/server/match/TeamRaceMatch.h"

#include "src/shared/records/match/GameParams.h"

namespace Brastel {

TeamRaceMatch::TeamRaceMatch(Server& server, const MatchSetup& setup)
    : TimedRace(server, setup, dynamic_cast<const TeamRaceGameParams&>(*setup.params)) {
    for (const MatchMember* member : GetPlayers()) {
        TeamRacePlayer& player = TeamOf(race.teams, member->teamId).players.emplace_back();
        // Copies the Player part alone; what a team race adds is set below. Nobody counts as
        // connected until OnPresence says so.
        static_cast<Player&>(player) = member->player;
        player.teamId = member->teamId;
        player.position = -1;
        player.disconnected = true;
    }
}

Json TeamRaceMatch::WriteUpdate(bool spectator) const {
    return Json::Record(
        {{"type", SocketJsonMessageType::TEAM_RACE_UPDATE},
         {"spectator", spectator},
         {"race", ToJson(race)}});
}

void TeamRaceMatch::UpdatePlaces() {
    std::vector<TeamRacePlayer*> players;
    for (TeamRaceTeam& team : race.teams) {
        for (TeamRacePlayer& player : team.players) players.push_back(&player);
    }
    SetPositions(players);
    // Those without any time come last, and have a place as soon as another team has one.
    auto rankOf = [](const TeamRaceTeam& team) {
        // Tuples compare from the left and false sorts before true, so fewer DNFs beat a better
        // average: 40000 with none ranks before 30000 with one.
        const double time = team.GetAverageTimeMillis();
        return std::tuple(time <= 0, team.GetDnfCount(), time);
    };
    const bool hasTime = race.GetBestTime() > 0;
    for (TeamRaceTeam& team : race.teams) {
        // Counts the teams that are strictly better, so equals share a place: two equal leaders
        // get 0 and the next team 2.
        team.position =
            hasTime
                ? int(std::ranges::count_if(
                      race.teams, [&](const TeamRaceTeam& other) { return rankOf(other) < rankOf(team); }))
                : -1;
    }
}

}
