/*
 * Orders recorded runs by date or time and raises onChange when a button changes the order. It
 * doesn't keep the list: the owner calls Sort again.
 */
#include "src/client/session/levels/RunSorter.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(RunSorter)

void RunSorter::Sort(std::vector<LocalRunItemData>& runs) const {
    std::ranges::stable_sort(runs, [this](const LocalRunItemData& a, const LocalRunItemData& b) {
        // Descending swaps the operands; negating the comparison would make equal runs count as
        // smaller than each other.
        const LocalRun& first = isDescending ? *b.localRun : *a.localRun;
        const LocalRun& second = isDescending ? *a.localRun : *b.localRun;
        return isByDate ? first.date < second.date : first.time < second.time;
    });
}

void RunSorter::Choose(bool date, bool descending) {
    // From the initial order by time, the date button gives newest first, and pressed again,
    // oldest first.
    isDescending = date == isByDate ? !isDescending : descending;
    isByDate = date;
    ShowArrows();
    onChange.Raise();
}

void RunSorter::ShowArrows() {
    sortDateArrow->SetActive(isByDate);
    sortTimeArrow->SetActive(!isByDate);
    for (const Ref<Object>& arrow : {sortDateArrow, sortTimeArrow})
        arrow->SetLocalAngle(isDescending ? -90 : 90);
}

}
