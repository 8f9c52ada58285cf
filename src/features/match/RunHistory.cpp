/*
 * Sorts a copy of the list by date to find the newest runs, then erases the others from the list
 * itself, whose order stays as it was.
 */
#include "src/features/match/RunHistory.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "src/client/local/LocalRunList.h"

namespace Brastel {

void LimitRunHistory(
    RecordList<LocalRun>& runs, int32_t count, std::string_view whatTheyAre,
    const std::function<bool(const LocalRun&)>& isNeeded) {
    if (count <= 0) return;
    std::vector<std::shared_ptr<LocalRun>> newest(runs.begin(), runs.end());
    std::ranges::stable_sort(newest, std::greater(), &LocalRun::date);
    // With 3 runs and a count of 5 the size stays 3; resizing to 5 would add null pointers.
    newest.resize(std::min(newest.size(), size_t(count)));
    const std::set<std::shared_ptr<LocalRun>> kept(newest.begin(), newest.end());
    const size_t removed = std::erase_if(runs, [&](const std::shared_ptr<LocalRun>& run) {
        // Needed runs stay on top of the count, so more than that can remain.
        if (kept.contains(run) || (isNeeded && isNeeded(*run))) return false;
        DeleteReplay(*run);
        return true;
    });
    Log::Info(
        std::to_string(removed) + " " + std::string(whatTheyAre) + " removed from history (" +
        std::to_string(runs.size()) + " kept)");
}

}
