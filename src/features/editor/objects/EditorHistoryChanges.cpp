/*
 * Reduces the change of an id list to the stretch between its common start and common end, and
 * swaps that stretch on replay.
 */
#include "src/features/editor/objects/EditorHistoryChanges.h"

#include <algorithm>

namespace Brastel {

IdListChange::IdListChange(const std::vector<int32_t>& before, const std::vector<int32_t>& after) {
    const auto [prev, now] = std::ranges::mismatch(before, after);
    start = size_t(prev - before.begin());
    size_t same = 0;  // at the end of both
    // Keeps the common end out of the common start: from 7, 7 to 7, start is 1 and most is 0, so
    // prevObjectIds holds one 7.
    const size_t most = std::min(before.size(), after.size()) - start;
    while (same < most && before[before.size() - 1 - same] == after[after.size() - 1 - same]) ++same;
    prevObjectIds.assign(prev, before.end() - std::ptrdiff_t(same));
    newObjectIds.assign(now, after.end() - std::ptrdiff_t(same));
}

void IdListChange::Restore(std::vector<int32_t>& ids, bool undo) const {
    const std::vector<int32_t>& from = undo ? newObjectIds : prevObjectIds;
    const std::vector<int32_t>& to = undo ? prevObjectIds : newObjectIds;
    const auto first = ids.begin() + std::ptrdiff_t(std::min(start, ids.size()));
    const auto last = first + std::min(std::ptrdiff_t(from.size()), ids.end() - first);
    ids.insert(ids.erase(first, last), to.begin(), to.end());
}

}
