/*
 * Collects an address and a password, checks them on the device and hands them to the callback of
 * whoever opened the dialog. Signing in or linking is left to that callback.
 */
#include "src/features/account/EmailPasswordUI.h"

#include "engine/base/Unicode.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(EmailPasswordUI)

void EmailPasswordUI::Open(bool login, Callback newCallback) {
    EmailPasswordUIBase::Open();
    callback = std::move(newCallback);
    // A typed address stays for the next opening; one that AskForPassword locked in is removed.
    if (std::exchange(emailInputField->readOnly, false)) emailInputField->SetText("");
    passwordInputField->SetText("");
    loginButtonLabel->SetText(login ? Localization::Get("login") : Localization::Get("link_account"));
}

void EmailPasswordUI::AskForPassword(const std::string& email, Callback newCallback) {
    // This comes first, as it would clear a locked address and unlock the field.
    Open(true, std::move(newCallback));
    emailInputField->SetText(email);
    emailInputField->readOnly = true;
}

// While it closes it can still be tapped.
void EmailPasswordUI::OnClickLogin() {
    if (!IsOpen()) return;
    const std::string email = emailInputField->Text(), password = passwordInputField->Text();
    if (email.empty()) return ShowToast("email_required");
    // Counted in UTF-16 units, so most emoji count as two or more.
    if (int(Unicode::ToUtf16(password).size()) < Constants::MIN_PASSWORD_LENGTH) {
        passwordInputField->SetText("");  // nobody sees what is in it, and would write on behind that
        return ShowToast("invalid_password_length", Constants::MIN_PASSWORD_LENGTH);
    }
    Close();
    // The field is emptied before the call, so the callback may open this dialog again with a new
    // one.
    std::exchange(callback, nullptr)(email, password);
}

}
