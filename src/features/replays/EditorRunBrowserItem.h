// One run of the list: when, how fast, and whether it is chosen.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/LocalRun.h"

namespace Brastel {

class EditorRunBrowserItem final : public Component, public IPoolItem<LocalRunItemData> {
public:
    void Initialize(const LocalRunItemData& data) override;
    // The browser calls this again after a change of the selection, without a new Initialize.
    void UpdateUI();
    void OnClickSelect();
    // Call it only after Initialize, since it dereferences the run. Pooled items are reused, so
    // the same item can return another run later.
    const LocalRun& GetRun() const { return *data.localRun; }

private:
    DESCRIBED_PRIVATELY(EditorRunBrowserItem)

    Ref<Object> selectedGo, baseGo, unfinishedGo;
    Ref<Label> dateLabel, timeLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    LocalRunItemData data;
};
DESCRIBE(
    EditorRunBrowserItem, selectedGo, baseGo, unfinishedGo, dateLabel, timeLabel, timeDifferenceLabel,
    OnClickSelect)

}
