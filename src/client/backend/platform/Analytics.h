// The statistics of how the game is used. Some of it is also told to the service that knows from which
// advertisement the player has come (Attribution.h).
//
//     Analytics::LogEvent(Analytics::EVENT_CLAIM_PASS_REWARD, {{"season", 7}, {"paid", true}});
//
// "-analytics FILE" at the start of the program writes all of it down for developers; else it goes nowhere.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "src/client/backend/platform/OutsideService.h"
#include "src/shared/records/AnalyticsEvents.h"

namespace Brastel {

enum class RewardedAdContext : int32_t;

// Takes what is counted. The services of the makers of statistics would be others.
class AnalyticsService : public OutsideService<AnalyticsService> {
public:
    using Parameters = std::vector<std::pair<std::string, Json>>;  // texts, whole numbers and others

    virtual void SetUserId(const std::string&) {}
    virtual void SetUserProperty(const std::string&, const std::string&) {}
    virtual void LogEvent(const std::string&, const Parameters&) {}
};

namespace Analytics {

using Parameters = AnalyticsService::Parameters;

// While the servers are being set up, nothing but attributions is counted.
void SetEnabled(bool value);

void SetUserId(const std::string& userId);
void SetUserProperty(const std::string& name, const std::string& value);
// Truth values and enumerations arrive as texts.
void LogEvent(const std::string& name, const Parameters& parameters = {});

// One showing, and what it has brought in dollars.
void LogInterstitialAd(double amount, const std::string& network);
void LogRewardedAd(RewardedAdContext context, double amount, const std::string& network);

}
}
