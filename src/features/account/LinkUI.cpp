/*
 * Links sign-in providers to the current account and unlinks them. A click goes through Click,
 * which either starts the linking or, for a linked provider, asks first and has Prove confirm the
 * owner. Linking ends in Link and unlinking in Unlink; both wait for the server, then refresh the
 * marks, show a message and log an event. Providers are passed by reference into callbacks that
 * run later, so they must outlive the dialog's calls.
 */
#include "src/features/account/LinkUI.h"

#include "src/client/backend/Auth.h"
#include "src/client/backend/AuthProblem.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/backend/platform/OutsideAccount.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/account/EmailPasswordUI.h"
#include "src/features/account/SignInProvider.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LinkUI)

namespace {

constexpr const char* LINK_ERROR = "link_error";

// Proves who asks before the account gets an address.
constexpr SignInProvider REAUTHENTICATION{
    Constants::GOOGLE_PLAY_PROVIDER_ID, "", "EGP1", "EGP2", "EGP3", "EGP4"};

// False also when nobody is signed in.
bool IsLinked(const SignInProvider& provider) {
    const AuthUser* user = Auth::Instance().CurrentUser();
    return user && user->HasProvider(provider.id);
}

// A login that already belongs to another account gets its own alert; the provider words the other
// errors.
void ShowError(const SignInProvider& provider, std::exception_ptr error) {
    AuthError code{};
    if (TryGetAuthError(error, code) && code == AuthError::CREDENTIAL_ALREADY_IN_USE) {
        ShowAlert("link_already_used");
    } else {
        provider.ShowProblem(LINK_ERROR, error);
    }
}

}

void LinkUI::Open() {
    LinkUIBase::Open();
    UpdateUI();
}

// The marks follow the current user's providers, so this has to run again after each link or
// unlink.
void LinkUI::UpdateUI() {
    googlePlayLinkedGo->SetActive(IsLinked(GAMES_PROVIDER));
    appleLinkedGo->SetActive(IsLinked(APPLE_PROVIDER));
    googleLinkedGo->SetActive(IsLinked(GOOGLE_PROVIDER));
    emailLinkedGo->SetActive(IsLinked(EMAIL_PROVIDER));
}

// Three ways lead on from a linked provider: unlink it, replace the address, or refuse.
void LinkUI::Click(const SignInProvider& provider, std::function<void()> link) {
    const AuthUser* user = Auth::Instance().CurrentUser();
    if (!user) return;
    if (!IsLinked(provider)) return link();
    // With one provider left and a session that isn't the device's own, unlinking would leave no
    // way back in. With two providers, or on the account's own device, it may go.
    const bool isLastWay = user->providers.size() == 1 && !Auth::Instance().IsOfDevice();
    if (!isLastWay) {
        Ask("unlink_confirm", [this, &provider] { Prove([this, &provider] { Unlink(provider); }); });
    } else if (IsLinked(EMAIL_PROVIDER)) {
        // Without it nobody could open the account again, once signed out. So it goes when the next one is
        // there.
        Ask("replace_address_confirm", [this] { Prove([this] { LinkEmail(); }); });
    } else {
        ShowAlert("unlink_last_link");
    }
}

// The account's own device does it by itself; elsewhere the password tells that it is the owner who asks.
void LinkUI::Prove(std::function<void()> next) {
    const AuthUser& user = *Auth::Instance().CurrentUser();
    // Where no address is linked there is no password to ask for, so next runs at once here too.
    if (Auth::Instance().IsOfDevice() || !IsLinked(EMAIL_PROVIDER)) return next();
    Dialogs::Get<EmailPasswordUI>().AskForPassword(
        user.email, [next = std::move(next)](const std::string& email, const std::string& password) {
            AwaitCovered(
                Auth::Instance().SignInWithPassword(email, password), [next](std::exception_ptr error) {
                    // A failed sign-in ends the chain here, so next doesn't run and the account
                    // stays as it is.
                    if (error) return EMAIL_PROVIDER.ShowProblem("login_error", error);
                    next();
                });
        });
}

void LinkUI::OnClickLinkGooglePlay() { ClickProof(GAMES_PROVIDER); }
void LinkUI::OnClickLinkApple() { ClickProof(APPLE_PROVIDER); }
void LinkUI::OnClickLinkGoogle() { ClickProof(GOOGLE_PROVIDER); }

// For the providers that hand out a proof. Linking starts only in the callback that brings it, and
// the nonce goes along with it to the server call.
void LinkUI::ClickProof(const SignInProvider& provider) {
    Click(provider, [this, &provider] {
        provider.AskForProof(
            LINK_ERROR, [this, &provider](const std::string& proof, const std::string& nonce) {
                Link(provider, Auth::Instance().LinkProof(provider.id, proof, nonce));
            });
    });
}

// Where the device has a games account, it comes first: it proves who asks.
void LinkUI::OnClickLinkEmail() {
    Click(EMAIL_PROVIDER, [this] {
        // Linked games account: prove it again, then enter the address. One available but not
        // linked: a toast asks to link that first. None at all: straight to the address.
        if (IsLinked(GAMES_PROVIDER)) {
            ReauthenticateBeforeLinkEmail();
        } else if (OutsideAccount::Of(GAMES_PROVIDER.id).IsAvailable()) {
            ShowToast("link_to_google_play_required");
        } else {
            LinkEmail();
        }
    });
}

// Signs in again with a fresh proof from the games account. The dialog for the address opens only
// when that has succeeded.
void LinkUI::ReauthenticateBeforeLinkEmail() {
    REAUTHENTICATION.AskForProof(LINK_ERROR, [this](const std::string& proof, const std::string&) {
        AwaitCovered(
            Auth::Instance().SignInWithProof(REAUTHENTICATION.id, proof), [this](std::exception_ptr error) {
                if (error) return ShowError(REAUTHENTICATION, error);
                LinkEmail();
            });
    });
}

// Serves a first address as well as the replacement of the only one. The false makes the dialog's
// button say that it links instead of signing in.
void LinkUI::LinkEmail() {
    Dialogs::Get<EmailPasswordUIBase>().Open(
        false, [this](const std::string& email, const std::string& password) {
            Link(EMAIL_PROVIDER, Auth::Instance().LinkPassword(email, password), email);
        });
}

// The common end of all linking. The address is passed only for the e-mail provider, where the
// success message names it; left empty, it selects the general message.
void LinkUI::Link(const SignInProvider& provider, Task<> task, const std::string& email) {
    AwaitCovered(task, [this, &provider, email](std::exception_ptr error) {
        if (error) return ShowError(provider, error);
        UpdateUI();
        // The home panel warns of an account without a link. It need not be open at this moment.
        if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->HideLinkWarning();
        ToastController::Instance().Show(
            email.empty() ? Localization::Get("link_success")
                          : Localization::Get("link_success_email", email));
        Analytics::LogEvent(Analytics::EVENT_LINK, {{"method", provider.method}});
    });
}

void LinkUI::Unlink(const SignInProvider& provider) {
    AwaitCovered(Auth::Instance().Unlink(provider.id), [this, &provider](std::exception_ptr error) {
        // On an error the marks stay as they are and no event is logged.
        if (error) {
            return AlertController::Instance().Open(
                Localization::Get("unlink_error"), GetAuthProblem(error), {AlertButton::Ok()});
        }
        UpdateUI();
        ShowToast("unlink_success");
        Analytics::LogEvent(Analytics::EVENT_UNLINK, {{"method", provider.method}});
    });
}

}
