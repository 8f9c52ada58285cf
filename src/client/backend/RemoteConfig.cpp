/*
 * Answers questions about settings from three layers: the values fetched last, built-in defaults,
 * and the zero value of the type asked for. The constructor takes the stored values from the
 * device, so Get works before Fetch has ended or when it fails. Fetch replaces the whole record
 * and stores it for the next start.
 */
#include "src/client/backend/RemoteConfig.h"

#include "engine/base/Log.h"
#include "engine/files/Folders.h"
#include "engine/net/HttpCall.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

namespace {

constexpr double SETTINGS_TIMEOUT = 60;  // seconds; nobody waits for it

const Json& GetDefaults() {
    static const Json DEFAULTS = Json::Record(
        {{RemoteConfig::HAS_INTERSTITIAL_ADS, true}, {RemoteConfig::FORCE_GENERATION_1_LEVELS, false}});
    return DEFAULTS;
}

struct StoredConfig {
    int32_t version = 1;
    Json values = Json::Record();
};
DESCRIBE(StoredConfig, version, values)

LocalFile GetFile() {
    static constexpr LocalFileKind KIND{"remoteConfig", "remote settings", "S", 1, 1, false};
    return {KIND, Folders::Data()};
}

}

RemoteConfig::RemoteConfig() {
    std::exception_ptr exception;
    // Without a stored config the record stays empty, and Get falls through to the defaults.
    if (auto stored = GetFile().Load<StoredConfig>(exception)) values = std::move(stored->values);
}

Routine RemoteConfig::Fetch() {
    if (GetServerUrl().empty()) co_return;
    isFetching = true;
    const HttpCall call({.url = GetServerUrl() + "/settings", .timeout = SETTINGS_TIMEOUT});
    Until ended([&] { return call.HasEnded(); });
    co_await std::move(ended);
    // Cleared before the answer is read, so that a failure below can't leave IsFetching true.
    isFetching = false;
    try {
        if (call.State() != HttpState::SUCCESS) throw InvalidDataError(call.Problem());
        Json fetched = Json::Parse(call.Text());
        // Stands before the assignment: an answer that fails here leaves the values and the file
        // as they were.
        fetched.GetMembers();  // a record
        values = std::move(fetched);
        std::exception_ptr exception;
        GetFile().Save(ToJson(StoredConfig{1, values}), exception);
        Log::Info("remote config initialized " + values.ToString());
    } catch (...) {
        Log::Error("can't fetch the remote settings: " + Log::CurrentException());
    }
}

// A value that can't be read as T is logged and treated as if it were missing. For
// has_interstitial_ads that gives true from the defaults; min_version has no default, so GetInt
// gives 0.
template <class T>
T RemoteConfig::Get(const std::string& key, const char* kind) const {
    const Json* fallback = GetDefaults().Find(key);
    if (const Json* value = values.Find(key)) {
        try {
            return FromJson<T>(*value);
        } catch (const JsonError& error) {
            Log::Error(
                "error getting " + std::string(kind) + " remote config value for " + key + ": " +
                error.what());
        }
    }
    try {
        return fallback ? FromJson<T>(*fallback) : T();
    } catch (const JsonError&) {
        return T();
    }
}

bool RemoteConfig::GetBool(const std::string& key) const { return Get<bool>(key, "bool"); }
int32_t RemoteConfig::GetInt(const std::string& key) const { return Get<int32_t>(key, "int"); }
float RemoteConfig::GetFloat(const std::string& key) const { return Get<float>(key, "float"); }
std::string RemoteConfig::GetString(const std::string& key) const { return Get<std::string>(key, "string"); }

}
