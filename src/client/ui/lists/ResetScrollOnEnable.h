// A list that starts at the same place whenever it is shown.
#pragma once

#include "engine/controls/ScrollView.h"

namespace Brastel {

class ResetScrollOnEnable final : public Component {
public:
    void OnEnable() override { ResetScroll(); }
    void ResetScroll();
    void ResetScrollAfterDelay();  // in the next frame, once the list has been laid out

private:
    DESCRIBED_PRIVATELY(ResetScrollOnEnable)
    Routine ResetLater();

    bool resetVerticalPosition = true, resetHorizontalPosition = true;
    float verticalNormalizedPosition = 1;    // the top
    float horizontalNormalizedPosition = 0;  // the left
};
DESCRIBE(
    ResetScrollOnEnable, resetVerticalPosition, resetHorizontalPosition, verticalNormalizedPosition,
    horizontalNormalizedPosition)

}
