// The trophy road: rewards that a player's trophies unlock on the way up.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

struct TrophyRoadReward {
    int trophies = 0;
    int version = 0;  // tells rewards of the same trophies apart
    ClaimableReward reward;

    std::string GetId() const;  // "1500_2"
};
DESCRIBE(TrophyRoadReward, trophies, version, reward)

struct TrophyRoad {
    std::vector<TrophyRoadReward> rewards;
};
DESCRIBE(TrophyRoad, rewards)

DESCRIBED_ENUM(TrophyRoadRewardState, LOCKED, UNLOCKED, CLAIMED)

}
