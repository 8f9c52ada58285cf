// Advertisements: between games, and those that players watch for a reward.
//
//     AdController::Instance().WatchFor(RewardedAdContext::REFILL_TOKENS, [this] { RefillTokens(); });
//     // and once the servers have paid it: ConfirmAdReward(RewardedAdContext::REFILL_TOKENS);
//
// What was watched and not yet paid is remembered: the next time nothing has to be watched for it. Where this
// program has no advertisements there is nothing to watch, and what they would pay for is free.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/object/Routine.h"
#include "src/client/session/platform/AdFormat.h"

namespace Brastel {

class AdController : public Singleton<AdController> {
public:
    // Once the player is known, and again for the next one.
    void Initialize(bool hasUserConsent);

    // Calls `pay` when there is nothing to watch, or once it was watched to the end.
    void WatchFor(RewardedAdContext context, std::function<void()> pay);
    void ConfirmAdReward(RewardedAdContext context);  // the servers have paid it

    // From a game, with an advertisement on the way where there are some.
    void GoToMenu(bool showsAd);
    void LeavePractice(double seconds);  // so long that it is time for one, or not

    bool IsInterstitialReady() const { return Select(interstitialAds); }
    bool IsRewardedReady() const { return Select(rewardedAds); }

    // Calls back in any case.
    void ShowInterstitialAd(std::function<void()> callback);
    // Calls back with true when the reward is to be asked for.
    void ShowRewardedAd(RewardedAdContext context, std::function<void(bool isEarned)> callback);

    AdController();

private:
    using Formats = std::vector<std::unique_ptr<AdFormat>>;

    void LoadAds();
    bool CountPractice(double seconds) const;  // whether it is time for one
    bool HasAdsBetweenGames() const;
    Routine GoOnAfter(std::shared_ptr<std::optional<bool>> end, std::function<void(bool isEarned)> next);
    // The one that brings most; a backup only when nothing else is ready.
    static AdFormat* Select(const Formats& formats);
    void EndInterstitial(AdResult result, const std::string& error, const std::function<void()>& callback);
    void EndRewarded(
        AdResult result, const std::string& error, RewardedAdContext context,
        const std::function<void(bool)>& callback);

    Formats interstitialAds, rewardedAds;
    bool initialized = false;
    bool isRunning = false;  // the library has said so
    RoutineHandle shown;     // goes on after the one that is being watched
};

}
