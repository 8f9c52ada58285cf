// Runs that are kept: their places in the rankings, and what goes with them.
#pragma once

#include <string>

#include "src/server/store/LevelCollections.h"

namespace Brastel {

class Server;

// With its replay, its places and what it counted for.
void DeleteRun(Server& server, const std::string& runId);
void DeleteRuns(Server& server, const std::string& levelId, int levelVersion);
bool HasRunOfOthers(Server& server, const std::string& levelId, int levelVersion, const std::string& userId);

// A recorded run, that others race against: the file that holds its stream, and the end of both.
inline std::string RecordedRunFile(const std::string& runId) { return "runs/" + runId; }
void RemoveBotRun(Server& server, const std::string& runId);

void RemoveTeamSurvivalRun(Server& server, const std::string& raceId);

// The player's run that stands in the list of all time, or of a season. None when he has none.
const Run* FindBestRun(Server& server, const std::string& userId, const std::string& levelId,
                       int levelVersion, int season = 0);

}
