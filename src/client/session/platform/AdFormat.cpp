/*
 * Keeps one advertisement in stock and reports how its showing ended. Load makes an ad with a
 * fresh loadNumber, and the events of MakeEvents come back through the main thread's queue and
 * count just while that number still holds. Show stores the context and the callback; a set
 * callback means that an ad is on the screen. End gives the result to that callback after it has
 * started the next load, while a failed load goes through Retry instead.
 */
#include "src/client/session/platform/AdFormat.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

AdFormat::AdFormat(DeferredCalls& owner, AdKind kind, std::string placement, bool isBackup)
    : owner(owner), kind(kind), placement(std::move(placement)), isBackup(isBackup) {}

void AdFormat::Load() {
    if (callback) return;  // it is on the screen, and followed by the next one
    ++loadNumber;
    ecpm = 0;
    hasEarnedReward = false;
    // The assignment destroys the previous ad. Make may give null, and then IsReady stays false.
    ad = AdService::Instance().Make(kind, placement, MakeEvents());
    if (ad) ad->Load();
}

// The library calls from threads of its own: everything is handed to the main thread, and there only counts
// for the advertisement that it is about.
Ad::Events AdFormat::MakeEvents() {
    const auto queue = Runtime::Current().MainThread();
    // The number is copied when the ad is made. If ad 4 reports after Load has gone on to 5, 4 ==
    // 5 fails and its event is dropped. The owner is tested first, because loadNumber is read
    // through this, which may be used just while the owner lives.
    const auto later = [this, queue, owner = Ref(&owner), number = loadNumber](auto work) {
        return [=, this](auto... arguments) {
            queue->Add([=, this] {
                if (owner && number == loadNumber) work(arguments...);
            });
        };
    };
    return {
        .loaded = later([this](double value) {
            ecpm = value;
            retryAttempt = 0;
        }),
        .failedToLoad = later([this] { Retry(); }),
        .impression = later([this](double revenue, std::string network) { Count(revenue, network); }),
        .earnedReward = later([this] { EarnReward(); }),
        .dismissed = later([this] {
            // An interstitial succeeds by being closed. A rewarded one also needs its reward event
            // to come first; without it the result is CANCELED. The flag has to be read before
            // End, whose Load clears it.
            const bool isPaid = kind == AdKind::INTERSTITIAL || hasEarnedReward;
            End(isPaid ? AdResult::SUCCESS : AdResult::CANCELED, "");
        }),
        .failedToShow = later([this](std::string error) { End(AdResult::ERROR, error); })};
}

// IsReady has to be true beforehand, as ad is used without a test. The callback is set before the
// ad is shown, so that a Load in between leaves the shown ad alone.
void AdFormat::Show(std::optional<RewardedAdContext> newContext, Callback newCallback) {
    context = newContext;
    callback = std::move(newCallback);
    ad->Show();
}

// It is kept at once: the program may end before the player has left the page.
void AdFormat::EarnReward() {
    hasEarnedReward = true;
    if (!context) return;
    LocalData::Instance().pendingAdRewards.push_back(*context);
    LocalData::Save();
}

void AdFormat::End(AdResult result, const std::string& error) {
    // The callback is taken out first, because Load returns at once while it is set. It runs last,
    // so a caller that shows another ad from within it meets the new state.
    const Callback ended = std::exchange(callback, nullptr);
    Load();
    if (ended) ended(result, error);
}

void AdFormat::Retry() {
    ++retryAttempt;
    // The pauses are 2, 4, 8, 16, 32 and 64 seconds, and stay at 64 from the sixth failure on,
    // until a loaded ad sets the count back to 0. A Load made during the pause changes loadNumber,
    // and this retry then does nothing.
    owner.CallAfterDelay(float(std::exp2(std::min(6, retryAttempt))), [this, number = loadNumber] {
        if (number == loadNumber) Load();
    });
}

void AdFormat::Count(double revenue, const std::string& network) const {
    const std::string name = kind == AdKind::REWARDED ? "rewarded" : "interstitial";
    if (Session().User->admin) {
        Log::Info(
            name + " ad impression revenue=" + std::to_string(revenue) + " ecpm=" + std::to_string(ecpm) +
            " placement=" + placement + " network=" + network);
    }
    ShopService::TrackAdRevenue(name, revenue);
    // The context is the one given to the latest Show, so its presence, not kind, decides which
    // event is logged.
    if (context) {
        Analytics::LogRewardedAd(*context, revenue, network);
    } else {
        Analytics::LogInterstitialAd(revenue, network);
    }
}

}
