// What the backend said at the last sign-in, for a start without a network.
#pragma once

#include <exception>
#include <memory>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

struct LocalCache {
    // Must stay within the versions that GetFile in LocalCache.cpp accepts, at present 1 to 1.
    // Raised to 2 here alone, Save would still write the file, but the next Load would refuse it.
    int32_t version = 1;
    std::shared_ptr<User> user;
    std::shared_ptr<UserInventory> userInventory;
    std::vector<std::shared_ptr<UserProgressPart>> userProgressParts;
    std::shared_ptr<Season> currentSeason;
    std::shared_ptr<ClubLeagueSeason> currentClubLeagueSeason;
    std::shared_ptr<GameSettings> gameSettings;
    // Filled from the beginning, unlike the pointers around it, which are null until they are set
    // or loaded.
    std::shared_ptr<ServerConstants> serverConstants = std::make_shared<ServerConstants>();
    std::shared_ptr<RankedLevels> rankedLevels;
    std::vector<RankedLevelParams> allRankedLevelParams;
    std::shared_ptr<UserRanked> userRanked;

    // Neither throws; the session tells the player.
    bool Save(std::exception_ptr& exception) const;
    // Null without an exception when the file is missing or empty, null with one when reading it
    // failed.
    static std::unique_ptr<LocalCache> Load(std::exception_ptr& exception);
    static void Clear();  // deletes the file
};
DESCRIBE(
    LocalCache, version, user, userInventory, userProgressParts, currentSeason, currentClubLeagueSeason,
    gameSettings, serverConstants, rankedLevels, allRankedLevelParams, userRanked)

}
