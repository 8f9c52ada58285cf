/*
 * Shows the amount of a reward's first item twice, as trophies reset and as platinum trophies, or
 * 0 if it has no items. Claiming closes this dialog and opens the reward dialog with the stored
 * copy.
 */
#include "src/features/passes/TrophyResetUI.h"

namespace Brastel {

REGISTER_COMPONENT(TrophyResetUI)

void TrophyResetUI::Open(const Reward& newReward) {
    BaseUI::Open();
    reward = newReward;
    const std::string amount = reward.items.empty() ? "0" : std::to_string(reward.items.front().amount);
    trophiesResetLabel->SetText("<sprite name=\"trophy\">" + amount);
    platinumTrophiesLabel->SetText("<sprite name=\"platinum_trophy\">" + amount);
}

void TrophyResetUI::OnClickClaim() {
    Close();
    Dialogs::Get<RewardUIBase>().Open(reward);
}

}
