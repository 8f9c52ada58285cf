// Two buttons above a list of recorded runs: the order by date or by time. Pressing the one that is on turns
// the order around.
#pragma once

#include <vector>

#include "engine/object/Object.h"
#include "src/shared/records/levels/LocalRun.h"

namespace Brastel {

class RunSorter final : public Component {
public:
    Event<> onChange;

    void Sort(std::vector<LocalRunItemData>& runs) const;  // equal ones stay as they are

    // The newest, and the fastest, come first at first.
    void OnClickSortDate() { Choose(true, true); }
    void OnClickSortTime() { Choose(false, false); }

    void OnCreate() override { ShowArrows(); }

private:
    DESCRIBED_PRIVATELY(RunSorter)
    void Choose(bool date, bool descending);
    void ShowArrows();

    Ref<Object> sortDateArrow, sortTimeArrow;
    bool isByDate = false, isDescending = false;
};
DESCRIBE(RunSorter, sortDateArrow, sortTimeArrow, onChange, OnClickSortDate, OnClickSortTime)

}
