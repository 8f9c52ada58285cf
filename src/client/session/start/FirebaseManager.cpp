/*
 * Starts and ends the session with the servers and turns links from outside into parsed entries.
 * StartController calls Initialize before signing in; that switches analytics on and begins
 * fetching the remote settings without waiting for them. Logout switches analytics off again and
 * signs out. Independently of both, Update polls for received links, and ProcessDynamicLink
 * filters them and appends what it understands to the public list.
 */
#include "src/client/session/start/FirebaseManager.h"

#include "engine/base/Log.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/HttpUtils.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/platform/ReceivedLinks.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/GameSettings.h"

namespace Brastel {

REGISTER_COMPONENT(FirebaseManager)

namespace {

constexpr double LINK_INTERVAL = 1;  // seconds between two looks for new ones

}

RoutineHandle FirebaseManager::Initialize() { return Run(SetUp()); }

// Whoever was signed in still is, so nothing has to be waited for. The remote settings come when they come.
Routine FirebaseManager::SetUp() {
    initialized = true;
    Analytics::SetEnabled(true);
    // Without a navigation controller the views simply go uncounted; the rest of the start is
    // unaffected.
    if (auto* navigation = NavigationController::FindInstance()) {
        navigation->onView.Add(this, [](const std::string& name) {
            Analytics::LogEvent(Analytics::EVENT_VIEW_UI, {{"ui", name}});
        });
    }
    // Runs beside this routine; StartController::RequireVersion later waits for its end, but only
    // up to a deadline.
    Run(remoteConfig.Fetch());
    co_return;
}

void FirebaseManager::Logout() {
    initialized = false;
    Analytics::SetEnabled(false);
    Auth::Instance().SignOut();
}

int FirebaseManager::GetProviderCount() const {
    const AuthUser* user = Auth::Instance().CurrentUser();
    // Zero means nobody is signed in, or an account without providers, which PrintProviderData
    // reports as anonymous.
    return user ? int(user->providers.size()) : 0;
}

void FirebaseManager::PrintProviderData() const {
    const AuthUser* user = Auth::Instance().CurrentUser();
    if (!user) return Log::Info("not logged in");
    // The servers neither verify addresses nor learn names and photos from the providers.
    Log::Info(
        "isAnonymous=" + std::string(user->providers.empty() ? "True" : "False") + " email=" + user->email +
        " isEmailVerified=False");
    for (const std::string& provider : user->providers) {
        Log::Info(
            "providerId=" + provider + " userId=" + user->userId + " displayName= email=" + user->email +
            " photoUrl=");
    }
}

std::string FirebaseManager::GenerateLink(const OrderedMap<std::string, std::string>& parameters) const {
    return GetDeployment().linkUrl + HttpUtils::GetQueryString(parameters);
}

void FirebaseManager::ProcessDynamicLink(const std::string& link) {
    const std::shared_ptr<GameSettings>& settings = GetGameSettings();
    // Before the settings are there, a repeated link counts as new. The comparison reaches back
    // one link, so A, B, A lets A through twice.
    if (link == lastDynamicLink && settings && settings->ignoreSameDynamicLinkAsPrevious) {
        return Log::Info("ignoring same dynamic link as previous " + link);
    }
    Log::Info("received dynamic link " + link);
    lastDynamicLink = link;
    if (link.find("://") == std::string::npos) return Log::Error("it isn't an address");
    LinkWithParams received;
    received.parameters = HttpUtils::ParseQuery(link);
    // The type stands in the parameter named link; without it, or with a name the enum lacks, no
    // entry is made.
    const std::string* type = received.parameters.Find("link");
    if (!type || !TryParseEnum(*type, received.type)) return;
    links.push_back(std::move(received));
}

void FirebaseManager::Update() {
    if (GetClock().realTime < nextLinkTime) return;
    nextLinkTime = GetClock().realTime + LINK_INTERVAL;
    for (const std::string& link : ReceivedLinks::Take()) ProcessDynamicLink(link);
}

}
