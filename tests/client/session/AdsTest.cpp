// Which advertisement is shown, what players get for it, and that no event of the library does harm.
#include <gmock/gmock.h>

#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/ui/popups/ToastController.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/Messages.h"

namespace Brastel {

using testing::ElementsAre;

namespace {

// An ad that does nothing by itself: the test sets isReady and calls the events, in the order it
// wants to try.
struct AdInTest : Ad {
    std::string placement;
    Events events;
    bool isReady = false, isShown = false;
    std::vector<AdInTest*>* all;

    // Each ad takes itself off the list, so Find cannot return one that the controller has let go.
    ~AdInTest() override { std::erase(*all, this); }
    void Load() override {}
    bool IsReady() const override { return isReady; }
    void Show() override { isShown = true; }
};

struct AdServiceInTest : AdService {
    std::vector<AdInTest*>& ads;
    std::string problem;

    explicit AdServiceInTest(std::vector<AdInTest*>& ads) : ads(ads) {}
    // Answers at once with the text in problem. A test that changes it has to call Initialize
    // again for the controller to hear of it.
    void Start(const Settings&, std::function<void(const std::string&)> callback) override {
        callback(problem);
    }
    std::unique_ptr<Ad> Make(AdKind, const std::string& placement, Ad::Events events) override {
        auto ad = std::make_unique<AdInTest>();
        ad->placement = placement;
        ad->events = std::move(events);
        ad->all = &ads;
        ads.push_back(ad.get());
        return ad;
    }
};

}

class AdsTest : public testing::Test {
protected:
    AdsTest() {
        LocalData::Load();
        managers.Add<RequestsInTest>();
        managers.Add<ToastInTest>();
        managers.Add<DataController>();
        controller = managers.Add<AdController>();
        AdService::Set(std::make_unique<AdServiceInTest>(ads));
        controller->Initialize(true);
        Step();
    }
    void Step(double seconds = 0.01) {
        runtime.RunFrame(seconds);
        runtime.RunFrame(0.01);
    }
    AdInTest* Find(std::string_view placement, size_t index = 0) {
        for (AdInTest* ad : ads) {
            // The index counts down at matching ads alone, because the right side is not evaluated
            // for the others.
            if (ad->placement.ends_with(placement) && index-- == 0) return ad;
        }
        return nullptr;
    }
    void MakeReady(AdInTest* ad, double ecpm) {
        // The ad is ready before the event says so, so the controller finds it usable whenever it
        // asks.
        ad->isReady = true;
        ad->events.loaded(ecpm);
        Step();
    }

    TemporaryFolders folders;
    // Declared before the runtime and so destroyed after it: an ad that goes down with the runtime
    // can still take itself off this list.
    std::vector<AdInTest*> ads;  // alive
    Runtime runtime;
    Object& managers = runtime.AddScene("test").Root();
    AdController* controller;
};

TEST_F(AdsTest, TheBestOneIsShownAndABackupLast) {
    EXPECT_EQ(ads.size(), 5u);
    int ended = 0;
    const auto show = [&] { controller->ShowInterstitialAd([&] { ++ended; }); };
    show();
    EXPECT_EQ(ended, 0);
    Step();
    EXPECT_EQ(ended, 1);  // there is none: the game goes on

    MakeReady(Find("/365"), 5);
    MakeReady(Find("/364"), 1);
    show();
    // The one that ends in 365 would pay 5 and this one just 1, yet the backup has to wait while
    // another is ready.
    EXPECT_TRUE(Find("/364")->isShown);
    EXPECT_FALSE(Find("/365")->isShown);
    // A copy, because the ad is destroyed once it is dismissed and the same event is sent again
    // below.
    const auto dismissed = Find("/364")->events.dismissed;
    dismissed();
    EXPECT_EQ(ended, 1);  // not on the library's own thread
    Step();
    EXPECT_EQ(ended, 2);
    EXPECT_FALSE(Find("/364")->isShown);  // the next one
    dismissed();                          // an event of one that is gone
    Step();
    EXPECT_EQ(ended, 2);
}

TEST_F(AdsTest, AWatchedOneIsPaidOnceItWasEarned) {
    std::vector<bool> earned;
    const auto watch = [&](bool toTheEnd) {
        controller->ShowRewardedAd(RewardedAdContext::AD_OFFER, [&](bool value) { earned.push_back(value); });
        AdInTest* ad = Find("/366");
        // While a reward is pending the controller answers without showing anything, so there is
        // no ad to send events to.
        if (!ad->isShown) return;
        if (toTheEnd) ad->events.earnedReward();
        ad->events.dismissed();
        Step();
    };
    MakeReady(Find("/366"), 1);
    watch(false);
    EXPECT_THAT(earned, ElementsAre(false));
    // Closed before the end, it gives false and leaves nothing to be paid.
    EXPECT_TRUE(LocalData::Instance().pendingAdRewards.empty());

    MakeReady(Find("/366"), 1);
    watch(true);
    EXPECT_THAT(earned, ElementsAre(false, true));
    // Until the servers have paid it, nothing has to be watched again.
    watch(false);
    // The third true comes from the reward still pending after the second; ConfirmAdReward then
    // removes it.
    EXPECT_THAT(earned, ElementsAre(false, true, true));
    controller->ConfirmAdReward(RewardedAdContext::AD_OFFER);
    EXPECT_TRUE(LocalData::Instance().pendingAdRewards.empty());
}

TEST_F(AdsTest, WhatTheyPayForIsNeverLostNorGivenAway) {
    int paid = 0;
    const auto ask = [&] {
        controller->WatchFor(RewardedAdContext::REFILL_TOKENS, [&] { ++paid; });
        Step();
    };
    auto& service = static_cast<AdServiceInTest&>(AdService::Instance());
    service.problem = "no network";
    controller->Initialize(true);
    Step();
    ask();
    // With a problem at the start no ad can ever come, so the player gets the thing without one.
    // If the service works but has nothing loaded, nothing is given, as the next check shows.
    EXPECT_EQ(paid, 1) << "the program has none";
    service.problem = "";
    controller->Initialize(true);
    Step();
    ask();
    EXPECT_EQ(paid, 1) << "none is loaded yet";

    // The player restarts the session and leaves by way of another program: the library says no more.
    MakeReady(Find("/366"), 1);
    AdInTest* ad = Find("/366");
    ask();
    // The reward is earned but dismissed is never sent, so the controller has to treat the ad as
    // still on the screen, even across a new Initialize.
    ad->events.earnedReward();
    Step();
    controller->Initialize(true);
    Step();
    EXPECT_TRUE(std::ranges::count(ads, ad)) << "it is on the screen";
    ask();
    EXPECT_EQ(paid, 1);
    // After 200 s without a word the ad no longer blocks, and the reward earned earlier pays for
    // the next request.
    Step(200);
    ask();
    EXPECT_EQ(paid, 2) << "it was watched";
}

TEST_F(AdsTest, AFailedLoadIsTriedAgainLaterAndLater) {
    // The pause doubles from 2 s and stays at 64.
    for (double pause : {2, 4, 8, 16, 32, 64, 64}) {
        AdInTest* failed = Find("/367");
        failed->events.failedToLoad();
        Step();
        // For a pause of 2 s about 1.92 s have passed here, so the failed ad is still in place.
        // The next Step brings it to about 2.13 s, and a new one must have replaced it.
        runtime.RunFrame(pause - 0.1);
        EXPECT_EQ(Find("/367"), failed) << pause;
        Step(0.2);
        EXPECT_NE(Find("/367"), failed) << pause;
    }
}

}
