// What this device remembers between two starts: settings, what the player has already seen, and the way to
// the larger records, which are read when somebody first asks for them.
//
//     LocalData::Instance().settings.audio.masterVolume = 0.5f;
//     LocalData::Save();
//
// Whoever changes something saves it at once. That is cheap, and whenever the game is killed the file is
// whole.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/client/local/LocalSettings.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/economy/RewardedAdContext.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

struct LocalAutorunList;
struct LocalLevelList;
struct LocalProgress;
struct LocalRunList;

class LocalData {
public:
    LocalData();
    ~LocalData();

    int32_t version = 4;
    std::string userId, server;  // whose these files are; nobody's before the first sign-in
    LocalSettings settings;
    std::string lastShownPatchNotes{APP_VERSION};
    std::string lastEditorLocalLevelId, lastRavuEditorLocalLevelId;
    OrderedMap<std::string, int32_t> alerts;  // dots that outlive the session, by key
    DateTime nextDailyOfferRefreshDate = UNIX_EPOCH, nextSkinOfferRefreshDate = UNIX_EPOCH;
    int32_t lessonsComplete = 0;  // the server may not have heard of them
    bool tutorialSkipped = false, termsAccepted = false, replayTutorialShown = false,
         shownJoinDiscord = false;
    std::string lastClubId;
    std::vector<std::string> seenClubInvitations, seenOffers, seenOfferGroups;
    std::vector<EventType> seenUpcomingEventTypes;
    std::vector<std::string> seenActiveEventIds;
    int32_t lastShownSeason = 0;
    std::vector<std::string> participatedCupIds, seenTrophyRoadRewards;
    std::vector<DateTime> seenFriendInvitations;
    DateTime lastSeenClubChannelEventDate = UNIX_EPOCH;
    std::string lastReviewAppVersion;
    int32_t appTrackingTransparencyStatus = 0;
    UserAttribution attribution;
    int32_t lastShownGeneration = 0;
    bool generationWarmupShown = false;
    std::vector<RewardedAdContext> pendingAdRewards;  // watched, and not yet confirmed by the backend
    bool pendingRaceResultVisualisation = false;
    float timeSpentInPracticeSeconds = 0;
    OrderedMap<std::string, DateTime> passRefillEndDates;
    bool enableNotificationsShown = false;
    OrderedMap<TimedOfferType, DateTime> timedOffers;  // when each one ends
    bool shownFreeStuff = false, freeCameraTutorialShown = false;
    std::vector<std::string> seenPlatinumSkins, seenStarSkins;
    std::vector<std::string> favoriteSprites;
    std::vector<std::string> lastSentEmotes;  // the latest first; loading and clearing fill an empty list
    // What the screens of a broadcast tournament show.
    std::string zptRound = "round-of-16";
    bool zptRoundPreview = false;
    Country zptTeam1 = Country::FR, zptTeam2 = Country::CH;
    std::string zptTeam1Ban, zptTeam2Ban;
    int32_t zptTeam1Score = 0, zptTeam2Score = 0;

    // Read from their own files, then kept with this record. A missing one begins empty.
    LocalProgress& GetLocalProgress();
    LocalLevelList& GetLocalLevelList();
    LocalRunList& GetLocalRunList(const std::string& levelId, int32_t levelVersion);
    LocalRunList& GetEditorRunList(const std::string& levelId);
    LocalAutorunList& GetLocalAutorunList(const std::string& levelId);

    void OnDeserialized();

    // The one of the program, from Load on; MissingValueError before. Clear replaces it.
    static LocalData& Instance();
    // From the file, or a fresh record.
    static void Load();
    static void Save();  // a failure is shown to the player
    // Forgets everything, at sign-out.
    static void Clear(bool keepSettings);

private:
    std::unique_ptr<LocalProgress> localProgress;
    std::unique_ptr<LocalLevelList> localLevelList;
    OrderedMap<std::string, OrderedMap<int32_t, std::unique_ptr<LocalRunList>>> localRunLists;
    OrderedMap<std::string, std::unique_ptr<LocalRunList>> editorRunLists;
    OrderedMap<std::string, std::unique_ptr<LocalAutorunList>> localAutorunLists;
};
DESCRIBE(
    LocalData, version, userId, server, settings, lastShownPatchNotes, lastEditorLocalLevelId,
    lastRavuEditorLocalLevelId, alerts, nextDailyOfferRefreshDate, nextSkinOfferRefreshDate, lessonsComplete,
    tutorialSkipped, termsAccepted, replayTutorialShown, shownJoinDiscord, lastClubId, seenClubInvitations,
    seenOffers, seenOfferGroups, seenUpcomingEventTypes, seenActiveEventIds, lastShownSeason,
    participatedCupIds, seenTrophyRoadRewards, seenFriendInvitations, lastSeenClubChannelEventDate,
    lastReviewAppVersion, appTrackingTransparencyStatus, attribution, lastShownGeneration,
    generationWarmupShown, pendingAdRewards, pendingRaceResultVisualisation, timeSpentInPracticeSeconds,
    passRefillEndDates, enableNotificationsShown, timedOffers, shownFreeStuff, freeCameraTutorialShown,
    seenPlatinumSkins, seenStarSkins, favoriteSprites, lastSentEmotes, zptRound, zptRoundPreview, zptTeam1,
    zptTeam2, zptTeam1Ban, zptTeam2Ban, zptTeam1Score, zptTeam2Score)

}
