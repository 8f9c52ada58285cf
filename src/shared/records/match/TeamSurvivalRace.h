// A team that survives as long as it can, as the match server describes it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel {

// ENDED and ELIMINATED are separate outcomes, so code that waits for the end has to test for both,
// and for CANCELED.
DESCRIBED_ENUM(TeamSurvivalRaceState, STARTING, RUNNING, ENDED, ELIMINATED, CANCELED)

struct TeamSurvivalRacePlayer : Player {
    // Tallies of this player alone; the time survived belongs to the whole race below.
    int revives = 0, deaths = 0, damage = 0;
    // Empty until there is a result.
    std::optional<TeamSurvivalRacePlayerResult> result;
};
DESCRIBE_DERIVED(TeamSurvivalRacePlayer, Player, revives, deaths, damage, result)

struct TeamSurvivalRace {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    TeamSurvivalRaceState state{};
    // Tells when the current state began, not when the race was created.
    DateTime stateChangeDate;
    int64_t time = 0;       // milliseconds survived
    // A flag, not a time; the time itself is in the field above.
    bool bestTime = false;  // the team's new best
    std::string lobbyId;
    // No team level lies between the race and its players, unlike in the other team modes.
    std::vector<TeamSurvivalRacePlayer> players;
    std::vector<std::string> unreadyPlayerIds;

    // Null when nobody has the number.
    const TeamSurvivalRacePlayer* GetPlayerWithId(int playerId) const;
    std::vector<const TeamSurvivalRacePlayer*> GetUnreadyPlayers() const;
};
DESCRIBE(
    TeamSurvivalRace, id, levelId, levelVersion, state, stateChangeDate, time, bestTime, lobbyId, players,
    unreadyPlayerIds)
JSON_COMPILED_ONCE(TeamSurvivalRace)

}
