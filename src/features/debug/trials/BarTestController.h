// The bar that a rating fills, league after league: `brastel -trial rating_bar`.
#pragma once

#include "engine/controls/TextField.h"
#include "src/features/match/results/RaceEloRewardUI.h"

namespace Brastel {

class BarTestController final : public Component {
public:
    // Each does nothing without a whole number in the field.
    void OnClickIncrease();
    void OnClickIncreaseNoAnim();
    void OnClickDecrease();
    void OnClickReset() { Show(0); }

    void OnStart() override { Show(0); }

private:
    DESCRIBED_PRIVATELY(BarTestController)
    bool ReadAmount(int& amount) const;
    void Show(int newValue);

    Ref<EloBar> eloBar;
    Ref<TextField> amountInputField;
    int value = 0;
};
DESCRIBE(
    BarTestController, eloBar, amountInputField, OnClickIncrease, OnClickIncreaseNoAnim, OnClickDecrease,
    OnClickReset)

}
