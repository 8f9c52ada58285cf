// What the server tells a client about its player when the session begins.
#pragma once

#include <memory>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

// One answer that fills the client's records at the start, so that it needn't ask for each of
// them. Most records are shared pointers, which can be handed on without a copy and can be null.
struct InitialData {
    std::shared_ptr<User> user;
    std::shared_ptr<UserInventory> userInventory;
    std::vector<std::shared_ptr<UserProgressPart>> userProgressParts;
    std::shared_ptr<ClubData> clubData;  // null without a club
    std::vector<UserClubRequest> userClubRequests;
    std::vector<UserClubInvitation> userClubInvitations;
    std::shared_ptr<Season> currentSeason;
    std::shared_ptr<ClubLeagueSeason> currentClubLeagueSeason;
    // The same pointer type that SetGameSettings takes.
    std::shared_ptr<GameSettings> gameSettings;
    std::shared_ptr<ServerConstants> serverConstants;
    std::vector<Offer> offers;
    // Pointers to the base class, as the events are of different classes. The JSON family of
    // GameEvent picks the class of each by its type.
    std::vector<std::shared_ptr<GameEvent>> events;
    std::vector<GlobalNotification> globalNotifications;
    // Null before the player has unlocked ranked levels.
    std::shared_ptr<RankedLevels> rankedLevels;
    std::vector<RankedLevelParams> allRankedLevelParams;
    std::shared_ptr<UserRanked> userRanked;
    int rankedPosition = 0;
};
// A new field has to be listed here as well as in the struct, or the JSON conversion doesn't know
// it.
DESCRIBE(
    InitialData, user, userInventory, userProgressParts, clubData, userClubRequests, userClubInvitations,
    currentSeason, currentClubLeagueSeason, gameSettings, serverConstants, offers, events,
    globalNotifications, rankedLevels, allRankedLevelParams, userRanked, rankedPosition)
JSON_COMPILED_ONCE(InitialData)

}
