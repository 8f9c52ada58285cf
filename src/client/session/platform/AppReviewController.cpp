/*
 * Decides whether to ask for a rating and then leads the device's two-step review flow. Show
 * checks the version and the number of races, starts Review as a routine and notes the version
 * without waiting for its outcome. Review requests the flow, waits for the answer and for a menu
 * screen, and launches it there.
 */
#include "src/client/session/platform/AppReviewController.h"

#include <numeric>

#include "engine/base/Log.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(AppReviewController)

void AppReviewController::Show() {
    LocalData& local = LocalData::Instance();
    if (local.lastReviewAppVersion == APP_VERSION) {
        return Log::Info("AppReviewController skip (same app version)");
    }
    const DataController& data = Session();
    const std::vector<int>& races = data.User->stats.positions;
    // The entries of positions are added up: {4, 3, 2} makes 9, which is skipped when
    // reviewRaceCount is 10, while a sum of 10 goes on.
    if (std::accumulate(races.begin(), races.end(), 0) < data.GameSettings->reviewRaceCount) {
        return Log::Info("AppReviewController skip (not enough online races)");
    }
    Log::Info("AppReviewController show");
    Run(Review());
    // Asked, even if the device then shows nothing.
    local.lastReviewAppVersion = APP_VERSION;
    LocalData::Save();
    Analytics::LogEvent(Analytics::EVENT_ASK_FOR_REVIEW);
}

Routine AppReviewController::Review() {
    // The optional tells "no answer yet" from an empty text, which means success. It is shared
    // with the callback, so either side may outlast the other.
    const auto error = std::make_shared<std::optional<std::string>>();
    service->Request([error](const std::string& code) { *error = code; });
    Until requested([error] { return error->has_value(); });
    co_await std::move(requested);
    if (!(*error)->empty()) {
        Log::Error("AppReviewController request review flow error: " + **error);
        co_return;
    }
    // The answer may come while another screen is open, so the launch is held back until the
    // current one is a menu.
    Until menuIsOpen([] { return dynamic_cast<MenuScreenBase*>(Screens::Instance().CurrentScreen()); });
    co_await std::move(menuIsOpen);
    service->Launch([](const std::string& code) {
        if (!code.empty()) Log::Error("AppReviewController launch review flow error: " + code);
    });
}

}
