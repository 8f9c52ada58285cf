#include "src/client/session/platform/AdController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/platform/Application.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(AdController)

namespace {

constexpr int INTERSTITIAL_PLACEMENT = 364, INTERSTITIAL_BACKUP_PLACEMENT = 365;
constexpr int REWARDED_PLACEMENT = 366, REWARDED_BACKUP_PLACEMENT = 367;

}

// Two rewarded ones are kept of the first placement, as players may watch one after the other.
AdController::AdController() {
    const auto add = [this](Formats& formats, AdKind kind, int placement, bool isBackup) {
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
            queue->Add([=] {
                if (!error.empty()) return Log::Info("there are no ads: " + error);
                if (self) self->LoadAds();
            });
        });
}

void AdController::LoadAds() {
    for (const auto& format : interstitialAds) format->Load();
    for (const auto& format : rewardedAds) format->Load();
}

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

void AdController::ShowInterstitialAd(std::function<void()> callback) {
    const auto end = [=, this](AdResult result, const std::string& error) {
        EndInterstitial(result, error, callback);
    };
    if (AdFormat* format = Select(interstitialAds)) return format->Show({}, end);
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
    const std::vector<RewardedAdContext>& pending = LocalData::Instance().pendingAdRewards;
    if (std::ranges::find(pending, context) != pending.end()) {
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
    callback(result == AdResult::SUCCESS);
    switch (result) {
        case AdResult::SUCCESS:
            LocalData::Instance().pendingAdRewards.push_back(context);
            LocalData::Save();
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
    std::erase(LocalData::Instance().pendingAdRewards, context);
    LocalData::Save();
}

}
