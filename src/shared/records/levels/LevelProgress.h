// A player's medals and likes on every level, split over several documents.
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

struct LevelVersionProgress {
    MedalType medalType{};  // the best
};
DESCRIBE(LevelVersionProgress, medalType)

struct LevelProgress {
    OrderedMap<std::string, LevelVersionProgress> levelVersionProgresses;  // by version
    bool like = false;
    DateTime likeDate;
    MedalType rewardedMedalType{};  // the best that was rewarded, of any version
};
DESCRIBE(LevelProgress, levelVersionProgresses, like, likeDate, rewardedMedalType)

// The same, as won on a device.
struct LocalLevelProgress {
    MedalType medalType{};
};
DESCRIBE(LocalLevelProgress, medalType)

struct UserProgress {
    std::string id;
};
DESCRIBE(UserProgress, id)

struct UserProgressPart {
    std::string id;
    OrderedMap<std::string, LevelProgress> levelProgresses;  // by level id
};
DESCRIBE(UserProgressPart, id, levelProgresses)

}
