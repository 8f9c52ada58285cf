// A place for one advertisement, which is kept loaded: once it was shown the next one is fetched, and again
// when that fails, after longer and longer pauses.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/Describe.h"
#include "src/client/backend/platform/AdService.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/records/economy/RewardedAdContext.h"

namespace Brastel {

DESCRIBED_ENUM(AdResult, SUCCESS, UNAVAILABLE, CANCELED, ERROR)

class AdFormat {
public:
    using Callback = std::function<void(AdResult result, const std::string& error)>;

    AdFormat(DeferredCalls& owner, AdKind kind, std::string placement, bool isBackup);

    void Load();
    bool IsReady() const { return ad && ad->IsReady(); }
    // What a rewarded one pays for; null for others.
    void Show(std::optional<RewardedAdContext> newContext, Callback newCallback);

    bool IsBackup() const { return isBackup; }
    double Ecpm() const { return ecpm; }  // what a thousand like the loaded one bring

private:
    Ad::Events MakeEvents();
    void EarnReward();
    void Retry();
    void End(AdResult result, const std::string& error);
    void Count(double revenue, const std::string& network) const;

    DeferredCalls& owner;
    const AdKind kind;
    const std::string placement;
    const bool isBackup;

    std::unique_ptr<Ad> ad;
    double ecpm = 0;
    bool hasEarnedReward = false;
    std::optional<RewardedAdContext> context;
    Callback callback;
    int retryAttempt = 0;
    int loadNumber = 0;  // events of an earlier advertisement come too late
};

}
