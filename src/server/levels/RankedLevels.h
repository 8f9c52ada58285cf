// Levels on which times earn speed points, and who has earned how many.
#pragma once

#include <string>
#include <vector>

#include "src/server/store/LevelCollections.h"

namespace Brastel {

class Server;
struct LocalLevel;

// Those that come with the game, when the store lacks them or has an older version.
void TakeShippedRankedLevels(Server& server);

const RankedLevel* FindRankedLevel(Server& server, const std::string& levelId);
// Into the pack in which it is already, or into the last one. The results of another version don't count any
// more.
void PutRankedLevel(Server& server, const LocalLevel& level);

// All packs that the running season opens.
RankedLevels GetRankedLevels(Server& server);
RankedLevelParams GetRankedLevelParams(const Server& server, const RankedLevel& level);

// The results of a player, made when there are none.
StoredRanked& EditRanked(Server& server, const std::string& userId);
// Counts a new best run, or one that is gone.
void AddRankedResult(Server& server, const Run& run);
void RemoveRankedResult(Server& server, const Run& run);
bool IsBannedFromRanked(const User& user, DateTime now);
// Whoever is banned stands in no list, and is back when that is over.
void RenewRankedBan(Server& server, const std::string& userId);
// From 0; -1 without points.
int GetRankedPosition(Server& server, const std::string& userId);

// The champions' times now, all players' points and places soon: every midnight, and when a level is new.
void ScoreRankedLevels(Server& server);

// Works out the points and places that are due, some players at a time.
class RankedScoring {
public:
    bool GoOn(Server& server);  // false once nothing is left

private:
    DateTime date;  // since when what it is at is due
    ListWalk players{"userRanked.all"};
    // The last place first: who gets better meanwhile is met once more, and nobody is missed.
    ListWalk places{"userRanked"};
    int placesLeft = 0;  // of those who have none yet, about
};

}
