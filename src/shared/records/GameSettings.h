// What the backend switches on and off in the running game, and the versions that it still serves.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

struct GameSettings {
    std::string currentAndroidVersion, currentIosVersion, minAndroidVersion, minIosVersion;
    bool showJoinDiscord = false;
    bool checkRaceEarlyFinish = false;  // the race's end is shown as soon as the backend reports it
    bool previewPhysicsUpdate = false;  // previews of skins step their physics
    std::string giveScienceLabForVersion;
    DateTime halloweenMenuStartDate, halloweenMenuEndDate;
    bool ignoreSameDynamicLinkAsPrevious = false;
    std::string levelSubmissionCode;
    DateTime levelSubmissionEndDate;
    std::string forceAvailableOfferId, forceAvailableAppVersion;  // this offer is active in that version
    DateTime christmasMenuStartDate, christmasMenuEndDate;
    bool canWatchAllReplaysInClubLeague = false;
    int32_t currentGeneration = 0, generationCount = 0;  // of the official levels
    DateTime generationChangeDate;
    int32_t generationWarmupDurationSeconds = 0;
    OrderedMap<std::string, std::string> predefinedPenaltyTexts;
    int32_t reviewRaceCount = 0;
    bool dailyLevelSubmissionActive = false;
    int32_t dailyLevelSubmissionCooldownSeconds = 0;
    std::vector<int32_t> competitive1v1EventLeagueSteps, competitive2v2EventLeagueSteps;
    bool promoCodesEnabled = false;
    std::vector<std::string> goldEffectSkins, silverEffectSkins, bronzeEffectSkins;
    bool secretSkinEnabled = false;
    int32_t secretSkinCurrentIndex = 0;  // into the lists of ServerConstants
    DateTime secretSkinStartDate, secretSkinEndDate;
    std::string secretSkinPortalLevelId;

    bool IsNewVersionAvailable() const;
    bool IsNewVersionRequired() const;
    bool IsHalloweenMenuActive(DateTime now) const;
    bool IsChristmasMenuActive(DateTime now) const;
    bool IsGenerationWarmupActive(DateTime now) const;
    bool IsSecretSkinEventActive(DateTime now) const;
};
DESCRIBE(
    GameSettings, currentAndroidVersion, currentIosVersion, minAndroidVersion, minIosVersion, showJoinDiscord,
    checkRaceEarlyFinish, previewPhysicsUpdate, giveScienceLabForVersion, halloweenMenuStartDate,
    halloweenMenuEndDate, ignoreSameDynamicLinkAsPrevious, levelSubmissionCode, levelSubmissionEndDate,
    forceAvailableOfferId, forceAvailableAppVersion, christmasMenuStartDate, christmasMenuEndDate,
    canWatchAllReplaysInClubLeague, currentGeneration, generationCount, generationChangeDate,
    generationWarmupDurationSeconds, predefinedPenaltyTexts, reviewRaceCount, dailyLevelSubmissionActive,
    dailyLevelSubmissionCooldownSeconds, competitive1v1EventLeagueSteps, competitive2v2EventLeagueSteps,
    promoCodesEnabled, goldEffectSkins, silverEffectSkins, bronzeEffectSkins, secretSkinEnabled,
    secretSkinCurrentIndex, secretSkinStartDate, secretSkinEndDate, secretSkinPortalLevelId)

// Those of the session; null until it has loaded them.
const std::shared_ptr<GameSettings>& GetGameSettings();
void SetGameSettings(std::shared_ptr<GameSettings> settings);

}
