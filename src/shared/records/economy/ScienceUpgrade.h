// What the science lab sells for science points.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

DESCRIBED_ENUM(
    ScienceUpgradeType, ADVANCED_SHOWCASE, PROFILE_BACKGROUND, SCRAPS, SECONDARY_TRAIL, SKIN_1, SKIN_2,
    SKIN_3)

struct ScienceUpgrade {
    ScienceUpgradeType type{};
    ClaimableReward reward;
    std::vector<ScienceUpgradeType> requirements;  // to be owned first
    int price = 0;

    std::string GetName() const;
    std::string GetDescription() const;
    bool HasPaidDescription() const { return type != ScienceUpgradeType::SKIN_1; }
    std::string GetPaidDescription() const;
    std::string GetSprite() const;
    std::string GetSkin() const;  // the id of the skin that it unlocks, or empty
};
DESCRIBE(ScienceUpgrade, type, reward, requirements, price)

}
