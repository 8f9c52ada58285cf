#include "src/features/account/LinkUI.h"

#include "src/client/backend/Analytics.h"
#include "src/client/backend/AppleSignInController.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/OutsideAccount.h"
#include "src/client/session/FirebaseManager.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/ExceptionName.h"
#include "src/client/ui/SpinnerController.h"
#include "src/client/ui/ToastController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LinkUI)

// With the name that the statistics have for it, and the codes by which players tell support what went wrong:
// the server has refused, or anything else.
struct LinkProvider {
    const char *id, *method, *refusedCode, *failedCode;
};

namespace {

constexpr LinkProvider GAMES{Constants::GOOGLE_PLAY_PROVIDER_ID, "google_play", "GP3", "GP4"};
constexpr LinkProvider APPLE{Constants::APPLE_PROVIDER_ID, "apple", "A2", "A3"};
constexpr LinkProvider GOOGLE{Constants::GOOGLE_PROVIDER_ID, "google", "G2", "G3"};
constexpr LinkProvider EMAIL{Constants::PASSWORD_PROVIDER_ID, "email", "E1", "E2"};
constexpr LinkProvider REAUTHENTICATION{Constants::GOOGLE_PLAY_PROVIDER_ID, "", "EGP3", "EGP4"};

bool IsLinked(const LinkProvider& provider) {
    const AuthUser* user = Auth::Instance().CurrentUser();
    return user && user->HasProvider(provider.id);
}

void ShowError(const std::string& code, const std::string& detail = "") {
    AlertController::Instance().Open(Localization::Get("link_error", code), detail, {AlertButton::Ok()});
}

void ShowError(const LinkProvider& provider, std::exception_ptr error) {
    AuthError code{};
    if (!TryGetAuthError(error, code)) return ShowError(provider.failedCode, ExceptionName(error));
    if (code == AuthError::CREDENTIAL_ALREADY_IN_USE) {
        AlertController::Instance().Open(Localization::Get("link_already_used"), {AlertButton::Ok()});
    } else {
        ShowError(provider.refusedCode, std::string(EnumName(code)));
    }
}

// Covers the screen until the account elsewhere has answered. The two codes: there was an error, or no proof.
void AskForProof(const LinkProvider& provider, const std::string& errorCode, const std::string& emptyCode,
                 std::function<void(const std::string& proof)> callback) {
    SpinnerController::Instance().Open();
    OutsideAccount::Of(provider.id)
        .SignIn(false, "", [=](const std::string& proof, const std::string& problem) {
            SpinnerController::Instance().Close();
            if (!problem.empty()) return ShowError(errorCode, problem);
            if (proof.empty()) return ShowError(emptyCode);
            callback(proof);
        });
}

void Await(Task<> task, std::function<void(std::exception_ptr error)> callback) {
    SpinnerController::Instance().Open();
    TaskRunner::Instance().Run<NoResult>(task, FirebaseManager::VERY_LONG_TIMEOUT,
                                         [=](auto, std::exception_ptr error) {
                                             SpinnerController::Instance().Close();
                                             callback(error);
                                         });
}

}

void LinkUI::Open() {
    LinkUIBase::Open();
    UpdateUI();
}

void LinkUI::UpdateUI() {
    googlePlayLinkedGo->SetActive(IsLinked(GAMES));
    appleLinkedGo->SetActive(IsLinked(APPLE));
    googleLinkedGo->SetActive(IsLinked(GOOGLE));
    emailLinkedGo->SetActive(IsLinked(EMAIL));
}

void LinkUI::Click(const LinkProvider& provider, std::function<void()> link) {
    if (!Auth::Instance().CurrentUser()) return;
    if (!IsLinked(provider)) return link();
    AlertController::Instance().Open(
        Localization::Get("unlink_confirm"),
        {AlertButton::Yes([this, &provider] { Unlink(provider); }), AlertButton::No()});
}

void LinkUI::OnClickLinkGooglePlay() {
    Click(GAMES, [this] {
        AskForProof(GAMES, "GP1", "GP2", [this](const std::string& proof) {
            Link(GAMES, Auth::Instance().LinkProof(GAMES.id, proof));
        });
    });
}

void LinkUI::OnClickLinkApple() {
    Click(APPLE, [this] {
        SpinnerController::Instance().Open();
        AppleSignInController::Login(
            [this](const std::string& proof, const std::string& nonce, const std::string& error) {
                SpinnerController::Instance().Close();
                if (proof.empty()) return ShowError("A1", error);
                Link(APPLE, Auth::Instance().LinkProof(APPLE.id, proof, nonce));
            });
    });
}

void LinkUI::OnClickLinkGoogle() {
    Click(GOOGLE, [this] {
        AskForProof(GOOGLE, "G1", "G1", [this](const std::string& proof) {
            Link(GOOGLE, Auth::Instance().LinkProof(GOOGLE.id, proof));
        });
    });
}

// Where the device has a games account, it comes first: it proves who asks.
void LinkUI::OnClickLinkEmail() {
    Click(EMAIL, [this] {
        if (IsLinked(GAMES)) {
            ReauthenticateBeforeLinkEmail();
        } else if (OutsideAccount::Of(GAMES.id).IsAvailable()) {
            ToastController::Instance().Show(Localization::Get("link_to_google_play_required"));
        } else {
            LinkEmail();
        }
    });
}

void LinkUI::ReauthenticateBeforeLinkEmail() {
    AskForProof(GAMES, "EGP1", "EGP2", [this](const std::string& proof) {
        Await(Auth::Instance().SignInWithProof(GAMES.id, proof), [this](std::exception_ptr error) {
            if (error) return ShowError(REAUTHENTICATION, error);
            LinkEmail();
        });
    });
}

void LinkUI::LinkEmail() {
    Dialogs::Get<EmailPasswordUIBase>().Open(
        false, [this](const std::string& email, const std::string& password) {
            Link(EMAIL, Auth::Instance().LinkPassword(email, password), email);
        });
}

void LinkUI::Link(const LinkProvider& provider, Task<> task, const std::string& email) {
    Await(task, [this, &provider, email](std::exception_ptr error) {
        if (error) return ShowError(provider, error);
        UpdateUI();
        if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->HideLinkWarning();
        ToastController::Instance().Show(email.empty() ? Localization::Get("link_success")
                                                       : Localization::Get("link_success_email", email));
        Analytics::LogEvent(Analytics::EVENT_LINK, {{"method", provider.method}});
    });
}

void LinkUI::Unlink(const LinkProvider& provider) {
    Await(Auth::Instance().Unlink(provider.id), [this, &provider](std::exception_ptr error) {
        if (error) {
            AuthError code{};
            const bool isRefused = TryGetAuthError(error, code);
            return AlertController::Instance().Open(
                Localization::Get("unlink_error"),
                isRefused ? std::string(EnumName(code)) : ExceptionName(error), {AlertButton::Ok()});
        }
        UpdateUI();
        ToastController::Instance().Show(Localization::Get("unlink_success"));
        Analytics::LogEvent(Analytics::EVENT_UNLINK, {{"method", provider.method}});
    });
}

}
