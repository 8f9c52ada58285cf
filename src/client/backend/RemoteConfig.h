// Switches that the servers' operator may turn while the game runs. Until they have been fetched for the
// first time the defaults hold, later the last ones that were fetched.
#pragma once

#include <string>

#include "engine/data/Json.h"
#include "engine/object/Routine.h"

namespace Brastel {

class RemoteConfig {
public:
    static constexpr const char* HAS_INTERSTITIAL_ADS = "has_interstitial_ads";
    static constexpr const char* FORCE_GENERATION_1_LEVELS = "force_generation_1_levels";
    static constexpr const char* MIN_VERSION = "min_version";  // of the game, that the servers still take

    RemoteConfig();

    Routine Fetch();
    bool IsFetching() const { return isFetching; }

    // False, 0 and empty for a key that nobody has set, and for a value of another kind.
    bool GetBool(const std::string& key) const;
    int32_t GetInt(const std::string& key) const;
    float GetFloat(const std::string& key) const;
    std::string GetString(const std::string& key) const;

private:
    template <class T>
    T Get(const std::string& key, const char* kind) const;

    Json values = Json::Record();
    bool isFetching = false;
};

}
