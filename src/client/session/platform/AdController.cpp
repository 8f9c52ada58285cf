/*
 * Chooses, shows and accounts for advertisements between games and for rewards. Initialize starts
 * the library, and only its good answer sets isRunning and loads the formats; until then rewards
 * are paid without watching and the menu opens directly. WatchFor and GoToMenu show one and leave
 * the rest to the routine GoOnAfter, whose handle `shown` keeps a second one from starting
 * meanwhile. The outcome passes through EndInterstitial or EndRewarded, which call back first and
 * then report what went wrong.
 */
#include "src/client/session/platform/AdController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/platform/Application.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(AdController)

namespace {

constexpr int INTERSTITIAL_PLACEMENT = 364, INTERSTITIAL_BACKUP_PLACEMENT = 365;
constexpr int REWARDED_PLACEMENT = 366, REWARDED_BACKUP_PLACEMENT = 367;

constexpr const char* FIRST_VERSION = "1.8";  // whoever began before is not interrupted in practice
constexpr double LONGEST_AD = 120;            // seconds, after which the game goes on beneath it

}

// Two rewarded ones are kept of the first placement, as players may watch one after the other.
AdController::AdController() {
    const auto add = [this](Formats& formats, AdKind kind, int placement, bool isBackup) {
        // The id of a unit is the app key, a slash and the placement, so it ends in "/364" for the
        // first one.
        formats.push_back(std::make_unique<AdFormat>(
            *this, kind, GetDeployment().adAppKey + "/" + std::to_string(placement), isBackup));
    };
    add(interstitialAds, AdKind::INTERSTITIAL, INTERSTITIAL_PLACEMENT, false);
    add(interstitialAds, AdKind::INTERSTITIAL, INTERSTITIAL_BACKUP_PLACEMENT, true);
    add(rewardedAds, AdKind::REWARDED, REWARDED_PLACEMENT, false);
    add(rewardedAds, AdKind::REWARDED, REWARDED_PLACEMENT, false);
    add(rewardedAds, AdKind::REWARDED, REWARDED_BACKUP_PLACEMENT, true);
}

void AdController::Initialize(bool hasUserConsent) {
    Log::Info(initialized ? "reloading ads" : "initializing ads");
    initialized = true;
    AdService::Instance().Start(
        {.appKey = GetDeployment().adAppKey,
         .userId = Session().User->id,
         .hasUserConsent = hasUserConsent,
         .isDebug = Application::IS_DEBUG_BUILD},
        [self = Ref(this), queue = Runtime::Current().MainThread()](const std::string& error) {
            // The answer is handed to the main thread, where the controller's state is used. The
            // controller may be gone by then, so `self` is checked before each use. An error
            // leaves isRunning false, also after an earlier success.
            queue->Add([=] {
                if (self) self->isRunning = error.empty();
                if (!error.empty()) return Log::Info("there are no ads: " + error);
                if (self) self->LoadAds();
            });
        });
}

void AdController::LoadAds() {
    for (const auto& format : interstitialAds) format->Load();
    for (const auto& format : rewardedAds) format->Load();
}

// Returns null when none is ready. A first choice beats a backup whatever they bring: one at 2
// wins over a backup at 9. Among equals the higher Ecpm wins, and at a tie the earlier one stays.
AdFormat* AdController::Select(const Formats& formats) {
    AdFormat* best = nullptr;
    for (const auto& format : formats) {
        if (!format->IsReady()) continue;
        const bool isBetter = !best || (best->IsBackup() && !format->IsBackup()) ||
                              (best->IsBackup() == format->IsBackup() && format->Ecpm() > best->Ecpm());
        if (isBetter) best = format.get();
    }
    return best;
}

// --- What the game asks for

void AdController::WatchFor(RewardedAdContext context, std::function<void()> pay) {
    if (!isRunning) return pay();
    if (!shown.HasEnded()) return;  // the second of two taps
    // ShowRewardedAd can call back before it returns, when a reward is still pending, so the
    // answer is put where the routine finds it later. As both share it, an answer that comes after
    // the routine has given up still has a place to go.
    const auto end = std::make_shared<std::optional<bool>>();
    ShowRewardedAd(context, [end](bool isEarned) { *end = isEarned; });
    shown = Run(GoOnAfter(end, InThisSession([pay = std::move(pay)](bool isEarned) {
                              if (isEarned) pay();
                          })));
}

void AdController::LeavePractice(double seconds) { GoToMenu(CountPractice(seconds)); }

void AdController::GoToMenu(bool showsAd) {
    // Whoever asks once more isn't held up.
    if (!showsAd || !HasAdsBetweenGames() || !shown.HasEnded()) return Screens::Instance().OpenMenu();
    const auto end = std::make_shared<std::optional<bool>>();
    ShowInterstitialAd([end] { *end = true; });
    shown = Run(GoOnAfter(end, [contextId = Context::Instance()->id](bool) {
        // If another context has begun meanwhile, the player has moved on and isn't taken out of
        // it.
        if (Context::Instance()->id == contextId) Screens::Instance().OpenMenu();
    }));
}

// Not every library tells when the player has left its page by way of another program: the game goes on in
// any case.
Routine AdController::GoOnAfter(
    std::shared_ptr<std::optional<bool>> end, std::function<void(bool isEarned)> next) {
    // Without an answer it goes on after the longest time, and that counts as not earned: begun at
    // 1000, it calls `next` with false once the clock is past 1120.
    const double latest = GetClock().realTime + LONGEST_AD;
    Until over([=] { return end->has_value() || GetClock().realTime > latest; });
    co_await std::move(over);
    next(end->value_or(false));
}

bool AdController::HasAdsBetweenGames() const {
    return isRunning && FirebaseManager::Instance().remoteConfig.GetBool(RemoteConfig::HAS_INTERSTITIAL_ADS);
}

// Short visits don't count, and the others add up until it is time.
bool AdController::CountPractice(double seconds) const {
    const ServerConstants& constants = *Session().ServerConstants;
    // Time that fails one of these checks is not added to the total either.
    if (!HasAdsBetweenGames() || seconds < constants.minPracticeTimeSeconds ||
        !VersionUtils::IsRequiredVersion(Session().User->startAppVersion, FIRST_VERSION)) {
        return false;
    }
    float& total = LocalData::Instance().timeSpentInPracticeSeconds;
    total += float(seconds);
    // With a maximum of 300, visits of 200 and 150 make 350: the second one is due, and the total
    // starts again from 0, without the 50 left over. Exactly 300 isn't due yet.
    const bool isDue = total > float(constants.maxPracticeTimeSeconds);
    if (isDue) total = 0;
    // Saved when nothing is due as well, since the total has to add up over several visits.
    LocalData::Save();
    return isDue;
}

// --- Showing them

void AdController::ShowInterstitialAd(std::function<void()> callback) {
    const auto end = [=, this](AdResult result, const std::string& error) {
        EndInterstitial(result, error, callback);
    };
    if (AdFormat* format = Select(interstitialAds)) return format->Show({}, end);
    // With none ready the callback comes in the next frame, after this method has returned, and
    // takes the same way through EndInterstitial.
    CallNextFrame([end] { end(AdResult::UNAVAILABLE, ""); });
}

void AdController::EndInterstitial(
    AdResult result, const std::string& error, const std::function<void()>& callback) {
    callback();
    if (result == AdResult::UNAVAILABLE) {
        Analytics::LogEvent(Analytics::EVENT_INTERSTITIAL_AD_UNAVAILABLE, {{"error", error}});
    } else if (result == AdResult::ERROR) {
        Analytics::LogEvent(Analytics::EVENT_INTERSTITIAL_AD_ERROR, {{"error", error}});
    }
}

void AdController::ShowRewardedAd(RewardedAdContext context, std::function<void(bool)> callback) {
    // A reward that was earned but not confirmed counts as watched, and the callback runs before
    // this method returns.
    if (Contains(LocalData::Instance().pendingAdRewards, context)) {
        Log::Info("skip ad: pending ad reward for context " + std::string(EnumName(context)));
        return callback(true);
    }
    const auto end = [=, this](AdResult result, const std::string& error) {
        EndRewarded(result, error, context, callback);
    };
    if (AdFormat* format = Select(rewardedAds)) return format->Show(context, end);
    CallNextFrame([end] { end(AdResult::UNAVAILABLE, ""); });
}

void AdController::EndRewarded(
    AdResult result, const std::string& error, RewardedAdContext context,
    const std::function<void(bool)>& callback) {
    // Only SUCCESS earns the reward. For WatchFor this call merely stores the answer; the payment
    // follows when its routine goes on.
    callback(result == AdResult::SUCCESS);
    switch (result) {
        case AdResult::SUCCESS:
            break;
        case AdResult::UNAVAILABLE:
            ShowToast("ad_loading");
            Analytics::LogEvent(
                Analytics::EVENT_REWARDED_AD_UNAVAILABLE, {{"context", context}, {"error", error}});
            break;
        case AdResult::CANCELED:
            ShowToast("ad_canceled");
            Analytics::LogEvent(Analytics::EVENT_REWARDED_AD_CANCELED, {{"context", context}});
            break;
        case AdResult::ERROR:
            AlertController::Instance().Open(Localization::Get("generic_error"), error, {AlertButton::Ok()});
            Analytics::LogEvent(Analytics::EVENT_REWARDED_AD_ERROR, {{"context", context}, {"error", error}});
            break;
    }
}

void AdController::ConfirmAdReward(RewardedAdContext context) {
    // Until this has run, ShowRewardedAd grants the same context without showing anything, so it
    // belongs after each payment. It removes all entries of the context, and does no harm when
    // there are none.
    std::erase(LocalData::Instance().pendingAdRewards, context);
    LocalData::Save();
}

}
