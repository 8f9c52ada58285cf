/*
 * Passes statistics on to the AnalyticsService in place while counting is enabled, and events that
 * have a token to Attribution, enabled or not. The switch lives in Counting, a service of the
 * current Runtime, whose constructor also puts the file writer in place if the program was started
 * with one. So the functions here ask Get() before they use AnalyticsService::Instance().
 */
#include "src/client/backend/platform/Analytics.h"

#include <fstream>
#include <memory>

#include "engine/data/Text.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "src/client/backend/platform/Attribution.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/economy/RewardedAdContext.h"

namespace Brastel {

namespace {

// One JSON record a line.
class AnalyticsFile : public AnalyticsService {
public:
    // Appends, so the records of earlier runs stay in the file.
    explicit AnalyticsFile(const std::string& path) : file(path, std::ios::app) {}

    void SetUserId(const std::string& userId) override { Write({{"user", userId}}); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        Write({{"property", name}, {"value", value}});
    }
    void LogEvent(const std::string& name, const Parameters& parameters) override {
        Json line = Json::Record({{"event", name}});
        for (const auto& [parameter, value] : parameters) line.Set(parameter, value);
        // std::endl also flushes, so a line is handed over at once and isn't lost in the buffer if
        // the program crashes.
        file << line.ToString() << std::endl;
    }

private:
    void Write(std::initializer_list<std::pair<std::string_view, Json>> members) {
        file << Json::Record(members).ToString() << std::endl;
    }

    std::ofstream file;
};

struct Counting {
    Counting() {
        const std::string path = Application::ArgumentAfter("-analytics");
        if (!path.empty()) AnalyticsService::Set(std::make_unique<AnalyticsFile>(path));
    }

    // Until SetEnabled(true), users, properties and events are dropped, not kept for later.
    bool isEnabled = false;
};

Counting& Get() { return Runtime::Current().Service<Counting>(); }

// Brings a value into a form for the service: {"paid", true} arrives as "True" and nothing at all
// as "", while {"season", 7} stays 7.
Json ToParameter(const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::NONE:
            return "";
        case Json::Kind::BOOL:
            return value.ToBool() ? "True" : "False";
        case Json::Kind::FLOAT:
            return value.ToDouble();
        default:
            return value;
    }
}

void Attribute(const std::string& event, double revenue) {
    const std::string* token = GetDeployment().attributionEvents.Find(event);
    // An event without an entry, or with an empty token, isn't attributed.
    if (token && !token->empty()) Attribution::Instance().LogEvent(*token, revenue);
}

// Those of one network are counted by the service itself.
void LogAd(Analytics::Parameters parameters, const char* format, double amount, const std::string& network) {
    // Compared in lower case and anywhere in the name, so "AdMob" and "admob_x" both match. Such a
    // showing logs no ad_impression here, but is still attributed below.
    if (ToLower(network).find("admob") == std::string::npos) {
        for (auto& parameter : Analytics::Parameters{
                 {"value", amount}, {"currency", "USD"}, {"ad_format", format}, {"ad_source", network}}) {
            // Added behind what the caller gave, so the context of a rewarded advertisement stays
            // in front.
            parameters.push_back(std::move(parameter));
        }
        if (Get().isEnabled) AnalyticsService::Instance().LogEvent("ad_impression", parameters);
    }
    // Looks up "interstitial_ad" or "rewarded_ad" among the deployment's events, and is the one
    // place that attributes real revenue.
    Attribute(std::string(format) + "_ad", amount);
}

}

namespace Analytics {

void SetEnabled(bool value) { Get().isEnabled = value; }

void SetUserId(const std::string& userId) {
    if (Get().isEnabled) AnalyticsService::Instance().SetUserId(userId);
}

void SetUserProperty(const std::string& name, const std::string& value) {
    if (Get().isEnabled) AnalyticsService::Instance().SetUserProperty(name, value);
}

void LogEvent(const std::string& name, const Parameters& parameters) {
    if (Get().isEnabled) {
        Parameters converted;
        for (const auto& [parameter, value] : parameters)
            converted.emplace_back(parameter, ToParameter(value));
        AnalyticsService::Instance().LogEvent(name, converted);
    }
    // Stands outside the check because attribution goes on while counting is off. A plain event
    // brings no money, hence 0.
    Attribute(name, 0);
}

void LogInterstitialAd(double amount, const std::string& network) {
    LogAd({}, "interstitial", amount, network);
}

void LogRewardedAd(RewardedAdContext context, double amount, const std::string& network) {
    LogAd({{"context", context}}, "rewarded", amount, network);
}

}
}
