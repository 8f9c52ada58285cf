// A race of teams, as the match server describes it.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

// Time runs down only in RUNNING; STARTING shows the full length and the other two show 0.
DESCRIBED_ENUM(TeamRaceState, STARTING, RUNNING, ENDED, CANCELED)

struct TeamRacePlayer : Player {
    // The id of a TeamRaceTeam, not an index into the list of teams.
    int teamId = 0;
    int position = 0;  // 0 is the first place; negative: none
    std::string runId;
    int64_t time = 0;  // milliseconds, 0 or less when there is none
    std::vector<int64_t> lapTimes;
    DateTime finishDate;
    bool disconnected = false;
    // Missing from the description below on purpose of staying local, so a new document from the
    // server doesn't bring it back.
    std::string emote;  // shown last; never travels

    int GetSortValue() const { return SortValueOf(position); }
};
DESCRIBE_DERIVED(TeamRacePlayer, Player, teamId, position, runId, time, lapTimes, finishDate, disconnected)

struct TeamRaceTeam {
    int id = 0;
    // Ranks the team, whereas each player keeps a place of their own.
    int position = 0;
    std::vector<TeamRacePlayer> players;

    // Goes by negative positions, so a player still at the default of 0 counts as placed.
    int GetDnfCount() const;  // players without a place
    // Over placed players only, in fractions of a millisecond; 0 when there are none.
    double GetAverageTimeMillis() const;
};
DESCRIBE(TeamRaceTeam, id, position, players)

struct TeamRace {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    std::string webSocketUrl;
    TeamRaceState state{};
    // The countdown runs from startDate; the other two dates play no part in it.
    DateTime creationDate, startDate, endDate;
    QueueType queueType{};
    int durationSeconds = 0;
    std::string lobbyId;
    std::vector<TeamRaceTeam> teams;
    // Matched against Player::id, so entries without such a player are passed over.
    std::vector<std::string> unreadyPlayerIds;

    // Lets the caller change the player in place. Null when no team has the number.
    TeamRacePlayer* GetPlayerWithId(int playerId);
    const TeamRacePlayer* GetPlayerWithId(int playerId) const;
    const TeamRaceTeam* GetTeamWithId(int teamId) const;
    // Points into the teams' lists, so use the result before the document is replaced.
    std::vector<const TeamRacePlayer*> GetUnreadyPlayers() const;
    int64_t GetBestTime() const;
    int64_t GetRemainingTimeMillis(float offsetSeconds, DateTime now) const;
};
// Fields left out here don't travel, so extend this list together with the struct.
DESCRIBE(
    TeamRace, id, levelId, levelVersion, webSocketUrl, state, creationDate, startDate, endDate, queueType,
    durationSeconds, lobbyId, teams, unreadyPlayerIds)
JSON_COMPILED_ONCE(TeamRace)

}
