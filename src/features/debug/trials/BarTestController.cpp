/*
 * Tries out a rating bar by adding a typed amount to a running value or taking it away, with or
 * without animation.
 */
#include "src/features/debug/trials/BarTestController.h"

#include <algorithm>

#include "engine/data/NumberText.h"

namespace Brastel {

REGISTER_COMPONENT(BarTestController)

static const std::vector<int> STEPS{0, 1000, 1250, 1500, 1750, 2000, 2250, 2750, 3250, 3900, 4150, 4400};

bool BarTestController::ReadAmount(int& amount) const {
    return TryParseNumber(amountInputField->Text(), amount);
}

void BarTestController::Show(int newValue) {
    value = newValue;
    eloBar->SetValue(value, STEPS);
}

void BarTestController::OnClickIncrease() {
    int amount = 0;
    if (!ReadAmount(amount)) return;
    // The animation needs both ends, so it starts before the value is raised.
    eloBar->Animate(value, value + amount, STEPS);
    value += amount;
}

void BarTestController::OnClickIncreaseNoAnim() {
    if (int amount = 0; ReadAmount(amount)) Show(value + amount);
}

void BarTestController::OnClickDecrease() {
    // Stops at zero: 300 less 1000 shows 0.
    if (int amount = 0; ReadAmount(amount)) Show(std::max(0, value - amount));
}

}
