// More about a reward than its tile has room for: what can be in a box, how a skin or a trail looks.
#pragma once

#include "src/shared/records/economy/Reward.h"

namespace Brastel {

// Not for what this program doesn't know yet.
bool HasRewardInfo(const ClaimableReward& reward);
void OpenRewardInfo(const ClaimableReward& reward);

}
