/*
 * Keeps two labels in step with the coins and diamonds of the session by comparing the numbers at
 * each update.
 */
#include "src/client/session/economy/PurseView.h"

#include "src/client/session/DataController.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(PurseView)

void PurseView::Update() {
    const UserInventory& inventory = *Session().UserInventory;
    const auto show = [](int& shown, int count, Label& label) {
        // Stores the new count and compares the old one, so the text is set only after a change.
        // The first value, -1, makes even a count of 0 appear.
        if (std::exchange(shown, count) != count) label.SetText(std::to_string(count));
    };
    show(shownCoins, inventory.coins, *coinsLabel);
    show(shownDiamonds, inventory.diamonds, *diamondsLabel);
}

}
