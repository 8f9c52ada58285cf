// What the servers have granted, before the player's eyes.
#pragma once

#include <vector>

namespace Brastel {

struct Reward;

// Takes it over, opens it, and shows the new state wherever it can be seen.
void RevealReward(const Reward& reward);
// One after the other. All are the player's at once: those that aren't seen now come at the next start.
void RevealRewards(const std::vector<Reward>& rewards);

// Coins, diamonds and the play tab, after something changed what the player has.
void RefreshMenu();

}
