// How smoothly the game runs, for players who want to know: frames a second and the memory in use.
#pragma once

#include "engine/widgets/Label.h"
#include "src/shared/core/Counter.h"

namespace Brastel {

class PerformanceLabel final : public Component {
public:
    void OnClickReset() { frameTimeCounter.Reset(); }  // the F9 key does the same

    void OnEnable() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(PerformanceLabel)
    Routine Refresh();

    Ref<Label> label;
    bool showDrawStats = false;  // in a second line
    Counter frameTimeCounter{0};
};
DESCRIBE(PerformanceLabel, label, showDrawStats, OnClickReset)

}
