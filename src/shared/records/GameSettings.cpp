#include "src/shared/records/GameSettings.h"

#include "engine/object/Runtime.h"
#include "src/shared/core/VersionUtils.h"

namespace Brastel {

namespace {

bool IsNewerVersion(const std::string& version) {
    return VersionUtils::IsRequiredVersion(version, APP_VERSION) && !VersionUtils::IsRequiredVersion(version);
}

bool IsNowWithin(DateTime start, DateTime end) {
    DateTime now = DateTime::Now();
    return start <= now && now < end;
}

struct Loaded {
    std::shared_ptr<GameSettings> settings;
};

}

const std::shared_ptr<GameSettings>& GetGameSettings() {
    return Runtime::Current().Service<Loaded>().settings;
}
void SetGameSettings(std::shared_ptr<GameSettings> settings) {
    Runtime::Current().Service<Loaded>().settings = std::move(settings);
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

bool GameSettings::IsGenerationWarmupActive() const {
    TimeSpan warmup = TimeSpan::FromSeconds(generationWarmupDurationSeconds);
    return currentGeneration < generationCount && generationChangeDate - warmup <= DateTime::Now();
}

}
