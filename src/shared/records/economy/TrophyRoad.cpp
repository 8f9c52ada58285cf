/*
 * Joins trophies and version into the id of a reward.
 */
#include "src/shared/records/economy/TrophyRoad.h"

namespace Brastel {

std::string TrophyRoadReward::GetId() const {
    return std::to_string(trophies) + "_" + std::to_string(version);
}

}
