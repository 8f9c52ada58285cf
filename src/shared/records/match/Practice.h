// Players who practise on one level together, as the match server describes them.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

struct PracticePlayer : Player {
    int trophies = 0;
    std::string league;
    // The default of 0 ranks as the first place, so a player without a place needs a negative
    // value.
    int position = 0;
    std::string runId;
    // Values of 0 or less count as no time in GetBestTime.
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
    DateTime finishDate;

    // With positions 2, -1 and 0 the order becomes 0, 2, -1, since -1 sorts as INT_MAX.
    int GetSortValue() const { return SortValueOf(position); }
};
// A new field has to be named here too, or the description of the record leaves it out.
DESCRIBE_DERIVED(PracticePlayer, Player, trophies, league, position, runId, time, lapTimes, finishDate)

struct Practice {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    DateTime creationDate;
    int maxPlayers = 0;
    std::string lobbyId;
    std::vector<PracticePlayer> players;

    // For the number in snapshots; use the other lookup for the id of a user's account.
    const PracticePlayer* GetPlayerWithId(int playerId) const;
    const PracticePlayer* GetPlayerWithUserId(const std::string& userId) const;
    int64_t GetBestTime() const;
};
DESCRIBE(Practice, id, levelId, levelVersion, creationDate, maxPlayers, lobbyId, players)
JSON_COMPILED_ONCE(Practice)

}
