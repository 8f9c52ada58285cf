/*
 * Obtains a proof of identity from an account on the device and exchanges it for a session;
 * without a proof it signs in anonymously. Login asks the games account first and Apple only if
 * that gave nothing, then waits for the server with a deadline. It makes one attempt and can end
 * without a user, so the caller has to repeat it.
 */
#include "src/client/session/start/SignInController.h"

#include "engine/base/ExceptionText.h"
#include "engine/base/Log.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/AuthProblem.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/backend/platform/AppleSignInController.h"
#include "src/client/backend/platform/OutsideAccount.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SignInController)

namespace {

// Of an account elsewhere. It may come when nobody waits any more.
struct Proof {
    bool isAnswered = false;
    std::string text, nonce;
};

Until Answered(std::shared_ptr<Proof> proof) {
    return Until([proof] { return proof->isAnswered; });
}

}

Routine SignInController::Login() {
    OutsideAccount& games = OutsideAccount::Of(Constants::GOOGLE_PLAY_PROVIDER_ID);
    const auto gamesProof = std::make_shared<Proof>(), appleProof = std::make_shared<Proof>();
    games.SignIn(true, "", [gamesProof](const std::string& text, const std::string&) {
        *gamesProof = {true, text, ""};
    });
    Until gamesAnswered = Answered(gamesProof);
    co_await std::move(gamesAnswered);
    // An empty text is an answer too and means that no proof came from there. If Apple isn't
    // asked, its proof stays empty as well, and the choice below falls to the anonymous account.
    if (gamesProof->text.empty() && !appleQuickLoginDisabled) {
        AppleSignInController::QuickLogin(
            [appleProof](const std::string& text, const std::string& nonce, const std::string&) {
                *appleProof = {true, text, nonce};
            });
        Until appleAnswered = Answered(appleProof);
        co_await std::move(appleAnswered);
    }

    Auth& auth = Auth::Instance();
    const char* method = nullptr;
    Task<> signIn;
    if (!gamesProof->text.empty()) {
        method = "google_play";
        signIn = auth.SignInWithProof(Constants::GOOGLE_PLAY_PROVIDER_ID, gamesProof->text);
    } else if (!appleProof->text.empty()) {
        method = "apple";
        signIn = auth.SignInWithProof(Constants::APPLE_PROVIDER_ID, appleProof->text, appleProof->nonce);
    } else {
        signIn = auth.SignInAnonymously();
    }
    // In real time, counted from the request to the server; the wait for the proofs above has no
    // limit.
    const double latest = GetClock().realTime + FirebaseManager::TIMEOUT;
    Until ended([signIn, latest] { return signIn.HasEnded() || GetClock().realTime > latest; });
    co_await std::move(ended);

    if (signIn.State() == TaskState::COMPLETED) {
        // An anonymous sign-in has no method and so leaves no event.
        if (method) Analytics::LogEvent(Analytics::EVENT_LOGIN, {{"method", method}});
        co_return;
    }
    // A task that hasn't ended has no error to ask for yet, so a passed deadline gets one made for
    // it.
    const std::exception_ptr error = signIn.HasEnded()
                                         ? signIn.Error()
                                         : std::make_exception_ptr(TimeoutError("signing in takes too long"));
    AuthError code{};
    const bool isRefused = TryGetAuthError(error, code);
    if (method && code == AuthError::INVALID_CREDENTIAL) {
        // The next attempt goes on without that account.
        if (appleProof->text.empty()) {
            games.SignOut();
        } else {
            appleQuickLoginDisabled = true;
        }
        co_return;
    }
    Log::Error("signing in: " + ExceptionText(error));
    const auto wantsAnother = std::make_shared<bool>(false);
    // The detail is filled only when the error can be read as an AuthError; otherwise the general
    // text stands alone.
    AlertController::Instance().Open(
        Localization::Get("initial_connection_error"), isRefused ? GetAuthProblem(error) : "",
        {AlertButton::Retry([wantsAnother] { *wantsAnother = true; })});
    // A closed alert counts as an answer too, or else the start would hang once something else
    // closed it.
    Until answered([wantsAnother] { return *wantsAnother || !AlertController::Instance().IsOpen(); });
    co_await std::move(answered);
}

void SignInController::SignOut() {
    Analytics::LogEvent(Analytics::EVENT_LOGOUT);  // nothing is counted without a session
    FirebaseManager::Instance().Logout();
    OutsideAccount::Of(Constants::GOOGLE_PLAY_PROVIDER_ID).SignOut();
    OutsideAccount::Of(Constants::GOOGLE_PROVIDER_ID).SignOut();
}

}
