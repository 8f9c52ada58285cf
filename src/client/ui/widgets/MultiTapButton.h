// Fires on a double tap, or one of more taps. The last of them makes no click.
#pragma once

#include "engine/widgets/Widget.h"

namespace Brastel {

class MultiTapButton final : public Widget {
public:
    static constexpr float MULTI_TAP_DELAY = 0.3f;  // the longest time from one press to the next, in seconds

    Event<> onMultiTap;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    DESCRIBED_PRIVATELY(MultiTapButton)

    int totalTapCount = 2;
    int multiTapCount = 0;
    double multiTapTime = 0;
};
DESCRIBE(MultiTapButton, totalTapCount, onMultiTap)

}
