// The player's best run on a level, which runs and replays are compared with.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "src/shared/records/levels/RunData.h"

namespace Brastel::BestRuns {

// As this device knows it; empty before the first.
std::optional<RunTimeData> Find(const std::string& levelId, int32_t levelVersion, bool teamSurvival);
// The author's one of an own level; empty when it is outdated, see AuthorRuns.h.
std::optional<RunTimeData> FindAuthorRun(const std::string& levelId, const std::string& courseHash);

// Asks the backend whether another device has seen a better one, which is then kept. Calls back once that is
// known, unless the player has gone elsewhere by then.
void Fetch(
    const std::string& levelId, int32_t levelVersion, bool teamSurvival, std::function<void()> callback);

}
