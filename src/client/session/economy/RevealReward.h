// What the servers have granted, before the player's eyes.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Brastel {

struct Reward;

// Takes it over, opens it, and shows the new state wherever it can be seen.
void RevealReward(const Reward& reward);
void RevealReward(const std::shared_ptr<Reward>& reward);  // of an answer, which may lack it
// One after the other. All are the player's at once: those that aren't seen now come at the next start.
void RevealRewards(const std::vector<Reward>& rewards);

// The player has seen it, here or in a banner: it doesn't come again.
void ForgetShownReward(const std::string& rewardId);

// Coins, diamonds and the play tab, after something changed what the player has.
void RefreshMenu();

}
