// A race of teams in several rounds, as the match server describes it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel {

// ROUND and ROUND_END are the two states with a time limit.
DESCRIBED_ENUM(RoundsRaceState, STARTING, ROUND_STARTING, ROUND, ROUND_END, ENDED, CANCELED)

struct RoundsRacePlayer : Player {
    // Repeats the id of the team that holds the player, so a player found by number leads back to
    // it through GetTeamWithId.
    int teamId = 0;
    // The default of 0 ranks first; a negative place sorts last.
    int position = 0;
    // 0 or less counts as no time.
    int64_t time = 0;
    DateTime finishDate;
    // May be empty, which adds nothing to the team's points.
    std::vector<int> points;  // won in each round

    int GetSortValue() const { return SortValueOf(position); }
};
DESCRIBE_DERIVED(RoundsRacePlayer, Player, teamId, position, time, finishDate, points)

struct RoundsRaceTeam {
    int id = 0;
    int competitive2v2Elo = 0, competitive2v2LeagueNum = 0;
    // The place of the team, separate from those of its players.
    int position = 0;
    std::vector<RoundsRacePlayer> players;
    // Empty while there is no new rating to show.
    std::optional<RacePlayerCompetitive2v2EventResult> competitive2v2EventResult;

    // Computed from the players' points at each call; the document carries no total.
    int GetPoints() const;
};
DESCRIBE(
    RoundsRaceTeam, id, competitive2v2Elo, competitive2v2LeagueNum, position, players,
    competitive2v2EventResult)

struct RoundsRace {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    RoundsRaceState state{};
    // Restarts the countdown at each new phase.
    DateTime stateChangeDate;
    QueueType queueType{};
    int round = 0;  // the first is 0
    int roundCount = 0;
    // Lengths of ROUND and of ROUND_END, each counted from stateChangeDate.
    int maxRoundDurationSeconds = 0, roundEndDurationSeconds = 0;
    std::string lobbyId;
    std::vector<RoundsRaceTeam> teams;
    // User ids, not the numbers within the game.
    std::vector<std::string> unreadyPlayerIds;

    // Rounds count from 0, so of 3 rounds number 2 is the last. With a count of 0 or 1 round 0 is
    // the last as well.
    bool LastRound() const { return round >= roundCount - 1; }
    // Null when no team has such a player.
    const RoundsRacePlayer* GetPlayerWithId(int playerId) const;
    const RoundsRaceTeam* GetTeamWithId(int teamId) const;
    std::vector<const RoundsRacePlayer*> GetUnreadyPlayers() const;
    int64_t GetBestTime() const;
    int64_t GetRemainingTimeMillis(float offsetSeconds, DateTime now) const;
};
// LastRound is a method among fields: the description offers its result too, computed from round
// and roundCount.
DESCRIBE(
    RoundsRace, id, levelId, levelVersion, state, stateChangeDate, queueType, round, roundCount,
    maxRoundDurationSeconds, roundEndDurationSeconds, lobbyId, teams, unreadyPlayerIds, LastRound)
JSON_COMPILED_ONCE(RoundsRace)

}
