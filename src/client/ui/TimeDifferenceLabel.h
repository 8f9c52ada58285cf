// How much faster or slower a run was: "-1.250" in green, "+1.250" in red.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

class TimeDifferenceLabel final : public Component {
public:
    void Initialize(int64_t time, int64_t baseTime);  // in milliseconds
    Label* GetLabel();

private:
    DESCRIBED_PRIVATELY(TimeDifferenceLabel)

    Ref<Label> label;  // by default that of the own object
};
DESCRIBE(TimeDifferenceLabel, label)

}
