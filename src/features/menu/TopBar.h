// The top of the menu: the player's level, coins and diamonds.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/rewards/LevelBar.h"

namespace Brastel {

class TopBar final : public Component {
public:
    void UpdateUI();

    void OnClickCoins();  // to where they can be had
    void OnClickDiamonds();

private:
    DESCRIBED_PRIVATELY(TopBar)

    Ref<LevelBar> levelBar;
    Ref<Label> coinsLabel, diamondsLabel;
};
DESCRIBE(TopBar, levelBar, coinsLabel, diamondsLabel, OnClickCoins, OnClickDiamonds)

}
