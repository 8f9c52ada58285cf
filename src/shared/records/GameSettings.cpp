/*
 * Holds the backend's settings for the current Runtime and answers questions about them. The date
 * checks take the time from the caller and read no clock. The version checks look at the Android
 * fields only.
 */
#include "src/shared/records/GameSettings.h"

#include "engine/object/Runtime.h"
#include "src/shared/core/VersionUtils.h"

namespace Brastel {

namespace {

bool IsNewerVersion(const std::string& version) {
    return VersionUtils::IsRequiredVersion(version, APP_VERSION) && !VersionUtils::IsRequiredVersion(version);
}

struct Loaded {
    std::shared_ptr<GameSettings> settings;
};

}

const std::shared_ptr<GameSettings>& GetGameSettings() {
    // This refers to the slot itself, so SetGameSettings changes what a kept reference sees. Copy
    // the pointer to hold on to the old settings.
    return Runtime::Current().Service<Loaded>().settings;
}
void SetGameSettings(std::shared_ptr<GameSettings> settings) {
    Runtime::Current().Service<Loaded>().settings = std::move(settings);
}

bool GameSettings::IsNewVersionAvailable() const { return IsNewerVersion(currentAndroidVersion); }
bool GameSettings::IsNewVersionRequired() const { return IsNewerVersion(minAndroidVersion); }

bool GameSettings::IsHalloweenMenuActive(DateTime now) const {
    // The start belongs to the period and the end doesn't, unlike in GameEvent::IsActive, where it
    // is the other way round.
    return halloweenMenuStartDate <= now && now < halloweenMenuEndDate;
}
bool GameSettings::IsChristmasMenuActive(DateTime now) const {
    return christmasMenuStartDate <= now && now < christmasMenuEndDate;
}
bool GameSettings::IsSecretSkinEventActive(DateTime now) const {
    return secretSkinEnabled && secretSkinStartDate <= now && now < secretSkinEndDate;
}

bool GameSettings::IsGenerationWarmupActive(DateTime now) const {
    TimeSpan warmup = TimeSpan::FromSeconds(generationWarmupDurationSeconds);
    // With generation 2 of 3, a change at 12:00 and 600 seconds of warmup, this holds from 11:50.
    // It has no end of its own: it lasts until the settings change. The last generation has no
    // warmup.
    return currentGeneration < generationCount && generationChangeDate - warmup <= now;
}

}
