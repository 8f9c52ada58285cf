/*
 * Builds race records in memory, with fixed players and results and the current server time. Both
 * kinds of race get their teams from MakeTeam, which numbers the players across teams; those
 * numbers later pick each player's name and finish. A rounds race is played through from its start
 * up to the stage asked for, so a late stage holds the points that the earlier ones left. The
 * final rating depends on the team positions, which have to be worked out before it.
 */
#include "src/features/debug/commands/RaceTestData.h"

#include <algorithm>
#include <cmath>

#include "src/client/backend/ServerTime.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameSettings.h"

namespace Brastel {

namespace {

constexpr int TEAM_SIZE_OF_RACES = 3, TEAM_SIZE_OF_ROUNDS = 2;
constexpr const char* NAMES[] = {"Ana", "Ben", "Cleo", "Dan", "Eva", "Finn"};
constexpr float COMPETITIVE_EVENT_K_FACTOR = 32;

// Works for both kinds of player, as they share these fields. `playerId` starts at 1 and must not
// exceed the number of NAMES, six, which two teams of three use up. A position of -1 stands until
// a finish is set.
template <class SomePlayer>
SomePlayer MakePlayer(int playerId, int teamId) {
    SomePlayer player;
    player.playerId = playerId;
    player.id = "player_" + std::to_string(playerId);
    player.displayName = NAMES[playerId - 1];
    player.country = Country::US;
    player.playerIcon = player.skin = player.gliderSkin = player.hookSkin = player.trail = "default";
    player.teamId = teamId;
    player.position = -1;
    return player;
}

template <class Team>
Team MakeTeam(int id, int size) {
    Team team;
    team.id = id;
    team.position = -1;
    for (int n = 1; n <= size; ++n) {
        // Numbers go on from team to team, so team ids must start at 1: with a size of 3, team 2
        // gets (2 - 1) * 3 + 1 = 4 up to 6.
        const int playerId = (id - 1) * size + n;
        team.players.push_back(MakePlayer<typename decltype(team.players)::value_type>(playerId, id));
    }
    return team;
}

}

TeamRace TeamRaceTestData::GetTeamRaceFromMenu() {
    TeamRace race;
    race.id = race.levelId = "test";
    race.levelVersion = 1;
    race.state = TeamRaceState::RUNNING;
    race.creationDate = race.startDate = ServerTime::Now();
    race.durationSeconds = 30;
    for (const int id : {1, 2}) race.teams.push_back(MakeTeam<TeamRaceTeam>(id, TEAM_SIZE_OF_RACES));
    return race;
}

// --- Rounds -----------------------------------------------------------------------------------------------

namespace {

struct Finish {
    int position;
    int64_t time;
};
// Ordered by player, not by place: entry 0 is player 1. In the second round that player comes
// third, at position 2, and player 2 wins.
constexpr Finish FIRST_ROUND[] = {{0, 5000}, {1, 5500}, {2, 6000}, {3, 6500}},
                 SECOND_ROUND[] = {{2, 6000}, {0, 5000}, {1, 5500}, {3, 6500}};

template <class Call>
void ForEachPlayer(RoundsRace& race, Call&& call) {
    for (RoundsRaceTeam& team : race.teams) {
        for (RoundsRacePlayer& player : team.players) call(player);
    }
}

RoundsRace MakeRace() {
    RoundsRace race;
    race.id = race.levelId = "test";
    race.levelVersion = 1;
    race.queueType = QueueType::COMPETITIVE_2V2;
    race.roundCount = 2;
    race.maxRoundDurationSeconds = 30;
    race.roundEndDurationSeconds = 10;
    for (const int id : {1, 2}) race.teams.push_back(MakeTeam<RoundsRaceTeam>(id, TEAM_SIZE_OF_ROUNDS));
    race.teams[0].competitive2v2Elo = 1745;
    race.teams[0].competitive2v2LeagueNum = 4;
    race.teams[1].competitive2v2Elo = 2000;
    race.teams[1].competitive2v2LeagueNum = 6;
    return race;
}

// Clears the last finish but keeps `points`, which gather one entry per round.
void BeginRound(RoundsRace& race, int round) {
    race.state = RoundsRaceState::ROUND;
    race.round = round;
    ForEachPlayer(race, [](RoundsRacePlayer& player) {
        player.position = -1;
        player.time = 0;
        player.finishDate = {};
    });
}

void EndRound(RoundsRace& race, std::span<const Finish> finishes) {
    race.state = RoundsRaceState::ROUND_END;
    ForEachPlayer(race, [&](RoundsRacePlayer& player) {
        const Finish& finish = finishes[size_t(player.playerId - 1)];
        player.position = finish.position;
        player.time = finish.time;
        player.finishDate = ServerTime::Now();
        // With four finishes, positions 0 to 3 earn 4 to 1 points. The first round thus gives 4 +
        // 3 = 7 to team 1 and 2 + 1 = 3 to team 2.
        player.points.push_back(int(finishes.size()) - finish.position);
    });
}

// Teams of equal points share a place, and the next one stands behind all of them.
void PlaceTeams(RoundsRace& race) {
    for (RoundsRaceTeam& team : race.teams) {
        team.position = int(std::ranges::count_if(
            race.teams, [&](const RoundsRaceTeam& other) { return other.GetPoints() > team.GetPoints(); }));
    }
}

// An Elo update. At 1745 against 2000 the difference is 255, so `expected` is about 0.19, and a
// win brings (1 - 0.19) * 32, rounded to 26. Both positions must be set already.
RacePlayerCompetitive2v2EventResult Rate(const RoundsRaceTeam& team, const RoundsRaceTeam& opponent) {
    const float difference = float(opponent.competitive2v2Elo - team.competitive2v2Elo);
    const float expected = 1 / (1 + std::pow(10.0f, difference / 400));
    const float score = RoundsRaceTestData::GetDuelScore(team.position, opponent.position);
    RacePlayerCompetitive2v2EventResult result;
    result.prevElo = team.competitive2v2Elo;
    result.prevLeagueNum = team.competitive2v2LeagueNum;
    result.eloChange = int(std::lrint((score - expected) * COMPETITIVE_EVENT_K_FACTOR));
    // The rating stops at zero but `eloChange` keeps the full step: 10 with a change of -16 gives
    // 0, and the change still reads -16.
    result.elo = std::max(0, result.prevElo + result.eloChange);
    if (result.elo != result.prevElo) result.eloUpdateDate = ServerTime::Now();
    result.leagueNum = Constants::GetLeagueFromEloAndCurrentLeague(
        result.elo, result.prevLeagueNum, GetGameSettings()->competitive2v2EventLeagueSteps);
    return result;
}

// PlaceTeams has to come first, since Rate scores by position. The two ratings may come in either
// order, as Rate reads the old Elo, which neither changes.
void EndRace(RoundsRace& race) {
    race.state = RoundsRaceState::ENDED;
    PlaceTeams(race);
    race.teams[0].competitive2v2EventResult = Rate(race.teams[0], race.teams[1]);
    race.teams[1].competitive2v2EventResult = Rate(race.teams[1], race.teams[0]);
}

}

float RoundsRaceTestData::GetDuelScore(int position, int opponentPosition) {
    if (position == opponentPosition) return 0.5f;
    return position == 0 ? 1.0f : 0.0f;
}

// Equality is tested first, because two drawn teams both stand at position 0 and would otherwise
// count as winners.
int RoundsRaceTestData::GetDuelIndex(int position, int opponentPosition) {
    if (position == opponentPosition) return 2;
    return position == 0 ? 0 : 1;
}

// The steps add up: stage 3 has the points of round one and finishes that are cleared again. A
// stage below 2 gives the first round, one above 5 the result.
RoundsRace RoundsRaceTestData::GetRoundsRace(int stage) {
    RoundsRace race = MakeRace();
    BeginRound(race, 0);
    if (stage >= 2) EndRound(race, FIRST_ROUND);
    if (stage >= 3) BeginRound(race, 1);
    if (stage >= 4) EndRound(race, SECOND_ROUND);
    if (stage >= 5) EndRace(race);
    race.stateChangeDate = ServerTime::Now();
    return race;
}

}
