// The player's coins and diamonds, for pages that cover the menu's own.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

class PurseView final : public Component {
public:
    void Update() override;

private:
    DESCRIBED_PRIVATELY(PurseView)

    Ref<Label> coinsLabel, diamondsLabel;
    int shownCoins = -1, shownDiamonds = -1;
};
DESCRIBE(PurseView, coinsLabel, diamondsLabel)

}
