// Signing in and out, and what the servers know of an account.
#include "engine/data/JsonBinding.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/session/start/StartController.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/InitialData.h"

namespace Brastel {

namespace {

// Runs the task with the common time limit. then is called only on success and gets no result; a
// failure ends as a line in the log.
template <class T>
void WhenOver(Task<T> task, std::function<void()> then) {
    TaskRunner::Instance().Run<T>(
        std::move(task), FirebaseManager::TIMEOUT, [then = std::move(then)](auto, std::exception_ptr error) {
            if (!error) return then();
            Log::Error(ExceptionText(error));
        });
}

// Everything is loaded anew, for whoever is signed in now.
void StartAgain() { StartController::Instance().Logout(false); }

// Logs the refusal itself, so callers simply return.
bool IsSignedIn() {
    if (Auth::Instance().CurrentUser()) return true;
    Log::Info("not logged in");
    return false;
}

void Link(const std::string& email, const std::string& password) {
    if (!IsSignedIn()) return;
    // The callback runs after Link has returned, so it keeps its own copy of the email.
    WhenOver(
        Auth::Instance().LinkPassword(email, password), [email] { Log::Info("account linked to " + email); });
}

void Unlink(const std::string& provider) {
    if (!IsSignedIn()) return;
    // CurrentUser is null without a sign-in, so this has to follow IsSignedIn. A provider that
    // isn't linked is answered here, without a call to Auth::Unlink.
    if (!Auth::Instance().CurrentUser()->HasProvider(provider)) {
        return Log::Info("the account isn't linked by " + provider);
    }
    WhenOver(Auth::Instance().Unlink(provider), [provider] { Log::Info("unlinked provider " + provider); });
}

// Not by way of WhenOver, since both outcomes get a line of the same form. ForgetToken comes
// first, so that GetToken can't answer with the token held until now.
void RefreshToken() {
    if (!IsSignedIn()) return;
    Auth::Instance().ForgetToken();
    TaskRunner::Instance().Run<std::string>(
        Auth::Instance().GetToken(), FirebaseManager::TIMEOUT, [](auto, std::exception_ptr error) {
            Log::Info(error ? "token refresh success=False" : "token refresh success=True");
        });
}

}

void AddAccountCommands(LogConsole& console) {
    console.Add(
        "login", "Login with email and password", {"email", "password"},
        [](const std::string& email, const std::string& password) {
            // A success has to be followed by StartAgain, since what is loaded so far belongs to
            // the session before it. After a failure that session simply goes on.
            WhenOver(Auth::Instance().SignInWithPassword(email, password), StartAgain);
        });
    console.Add(
        "register", "Register with email and password", {"email", "password"},
        [](const std::string& email, const std::string& password) {
            WhenOver(Auth::Instance().Register(email, password), StartAgain);
        });
    console.Add("link", "Link with email and password", {"email", "password"}, Link);
    console.Add("unlink", "Unlink with any provider", {"providerId"}, Unlink);
    console.Add("logout", "Logout current account", {}, [] { StartController::Instance().Logout(true); });
    console.Add("refreshToken", "Refresh the auth token", {}, RefreshToken);
    console.Add("printProviderData", "Print provider data of linked accounts", {}, [] {
        FirebaseManager::Instance().PrintProviderData();
    });
    console.Add(
        "getInitialData", "Get the initial data", {"userId", "appVersion"},
        [](const std::string& userId, const std::string& appVersion) {
            // The id is passed on as typed, so it needn't be that of the signed-in user. Done logs
            // a failure, so the lambda sees data only on success.
            UserService::GetUserInitialData(
                userId, appVersion, Done([](const std::shared_ptr<InitialData>& data) {
                    Log::Info("initialData=" + ToJson(*data).ToString());
                }));
        });
}

}
