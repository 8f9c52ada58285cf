// Three squares that hop in turn: something is loading.
#pragma once

#include "engine/widgets/FadeGroup.h"

namespace Brastel {

class BusyDots final : public Widget {
public:
    void Draw(Painter& painter) override;

private:
    DESCRIBED_PRIVATELY(BusyDots)

    Color color = Color::White();
};
DESCRIBE(BusyDots, color)

// A button that shows that what it started is under way. Meanwhile it can't be pressed.
//
//     button->Get<BusyButton>()->SetBusy(true);
class BusyButton final : public Component {
public:
    void SetBusy(bool value);

    void OnEnable() override { SetBusy(busy); }

private:
    DESCRIBED_PRIVATELY(BusyButton)

    bool busy = false;
    Ref<FadeGroup> face;    // what stands on the button otherwise
    Ref<Object> busyCover;  // takes the touches
};
DESCRIBE(BusyButton, busy, face, busyCover)

}
