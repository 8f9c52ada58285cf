// Advertisements: between games, and those that players watch for a reward.
//
//     AdController::Instance().ShowRewardedAd(RewardedAdContext::REFILL_TOKENS, [this](bool watched) {
//         if (watched) RefillTokens();
//         // and on success: ConfirmAdReward(RewardedAdContext::REFILL_TOKENS);
//     });
//
// What was watched and not yet paid is remembered: the next time nothing has to be watched for it.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "src/client/session/platform/AdFormat.h"

namespace Brastel {

class AdController : public Singleton<AdController> {
public:
    // Once the player is known, and again for the next one.
    void Initialize(bool hasUserConsent);

    bool IsInterstitialReady() const { return Select(interstitialAds); }
    bool IsRewardedReady() const { return Select(rewardedAds); }

    // Calls back in any case.
    void ShowInterstitialAd(std::function<void()> callback);
    // Calls back with true when the reward is to be asked for.
    void ShowRewardedAd(RewardedAdContext context, std::function<void(bool isEarned)> callback);
    void ConfirmAdReward(RewardedAdContext context);  // the servers have paid it

    AdController();

private:
    using Formats = std::vector<std::unique_ptr<AdFormat>>;

    void LoadAds();
    // The one that brings most; a backup only when nothing else is ready.
    static AdFormat* Select(const Formats& formats);
    void EndInterstitial(AdResult result, const std::string& error, const std::function<void()>& callback);
    void EndRewarded(
        AdResult result, const std::string& error, RewardedAdContext context,
        const std::function<void(bool)>& callback);

    Formats interstitialAds, rewardedAds;
    bool initialized = false;
};

}
