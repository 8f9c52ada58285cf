// Asks for an e-mail address and a password: to sign in with them, or to add them to the account.
#pragma once

#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class EmailPasswordUI final : public EmailPasswordUIBase {
public:
    void Open(bool login, Callback callback) override;
    // Asks whose account it is, on a device that is signed in to it.
    void AskForPassword(const std::string& email, Callback callback);

private:
    DESCRIBED_PRIVATELY(EmailPasswordUI)
    void OnClickLogin();

    Ref<TextField> emailInputField, passwordInputField;
    Ref<Label> loginButtonLabel;

    Callback callback;
};
DESCRIBE_DERIVED(EmailPasswordUI, BaseUI, emailInputField, passwordInputField, loginButtonLabel, OnClickLogin)

}
