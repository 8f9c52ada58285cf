/*
 * Signs in through a provider's proof or through an address and password. Both ways meet in Login,
 * which waits for the answer, closes the dialog and has the start controller log the old session
 * out. OnAccountChanged covers a change of account that Login isn't waiting for; isWaiting keeps
 * the two from both acting on the same one.
 */
#include "src/features/account/LoginUI.h"

#include "engine/base/Log.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/ExceptionName.h"
#include "src/features/account/SignInProvider.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(LoginUI)

namespace {

constexpr const char* LOGIN_ERROR = "login_error";

}

void LoginUI::OnCreate() {
    Auth::Instance().onStateChanged.Add(this, [this] { OnAccountChanged(); });
}

void LoginUI::OnClickLoginGooglePlay() { LoginWithProof(GAMES_PROVIDER); }
void LoginUI::OnClickLoginApple() { LoginWithProof(APPLE_PROVIDER); }
void LoginUI::OnClickLoginGoogle() { LoginWithProof(GOOGLE_PROVIDER); }
void LoginUI::OnClickLoginEmail() {
    Dialogs::Get<EmailPasswordUIBase>().Open(
        true, [this](const std::string& email, const std::string& password) {
            Login(EMAIL_PROVIDER, Auth::Instance().SignInWithPassword(email, password));
        });
}

void LoginUI::LoginWithProof(const SignInProvider& provider) {
    provider.AskForProof(LOGIN_ERROR, [this, &provider](const std::string& proof, const std::string& nonce) {
        Login(provider, Auth::Instance().SignInWithProof(provider.id, proof, nonce));
    });
}

void LoginUI::Login(const SignInProvider& provider, Task<> task) {
    // Set before the wait begins, so that the state change caused by this sign-in is left to the
    // callback below.
    isWaiting = true;
    AwaitCovered(task, [this, &provider](std::exception_ptr error) {
        // Cleared before the error is looked at, so a failed attempt doesn't leave
        // OnAccountChanged switched off.
        isWaiting = false;
        if (error) {
            Log::Error("signing in: " + ExceptionName(error));
            return provider.ShowProblem(LOGIN_ERROR, error);
        }
        Close();
        StartController::Instance().Logout(false);
        Analytics::LogEvent(Analytics::EVENT_LOGIN, {{"method", provider.method}});
    });
}

// The server may answer when nobody waits any more. What this session still sends would then count for the
// other account.
void LoginUI::OnAccountChanged() {
    const DataController& data = Session();
    const AuthUser* account = Auth::Instance().CurrentUser();
    // Only a loaded session, not one from the cache, can be compared. If it belongs to user A and
    // the account is now B, the session ends; a mere renewal for A changes nothing.
    if (isWaiting || !account || !data.Initialized || data.FromCache || account->userId == data.User->id)
        return;
    StartController::Instance().Logout(false);
}

}
