/*
 * Compares versions and dates from the settings with the running program and the clock, anew at
 * each call, so an answer may change while the program runs.
 */
#include "src/session/GameSettings.h"

#include "src/core/VersionUtils.h"

namespace Brastel {

namespace {

bool IsNewerVersion(const std::string& version) {
    return VersionUtils::IsRequiredVersion(version, APP_VERSION) && !VersionUtils::IsRequiredVersion(version);
}

// The start counts and the end does not, so of two spans that meet only one holds at a time.
bool IsNowWithin(DateTime start, DateTime end) {
    DateTime now = DateTime::Now();
    return start <= now && now < end;
}

}

bool GameSettings::IsNewVersionAvailable() const { return IsNewerVersion(currentAndroidVersion); }
bool GameSettings::IsNewVersionRequired() const { return IsNewerVersion(minAndroidVersion); }

bool GameSettings::IsHalloweenMenuActive() const {
    return IsNowWithin(halloweenMenuStartDate, halloweenMenuEndDate);
}
bool GameSettings::IsChristmasMenuActive() const {
    return IsNowWithin(christmasMenuStartDate, christmasMenuEndDate);
}
bool GameSettings::IsSecretSkinEventActive() const {
    return secretSkinEnabled && IsNowWithin(secretSkinStartDate, secretSkinEndDate);
}

// With 3600 seconds and a change at 12:00 this holds from 11:00 on. It doesn't end at 12:00, but
// when the date moves on or currentGeneration reaches generationCount.
bool GameSettings::IsGenerationWarmupActive() const {
    TimeSpan warmup = TimeSpan::FromSeconds(generationWarmupDurationSeconds);
    return currentGeneration < generationCount && generationChangeDate - warmup <= DateTime::Now();
}

}
