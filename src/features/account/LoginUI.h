// Signs in to an account that the player has already, in place of the new one that the device made. The
// program then starts anew.
#pragma once

#include "engine/base/Task.h"
#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

struct SignInProvider;

class LoginUI final : public LoginUIBase {
public:
    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LoginUI)
    void OnClickLoginGooglePlay();
    void OnClickLoginApple();
    void OnClickLoginGoogle();
    void OnClickLoginEmail();
    void LoginWithProof(const SignInProvider& provider);
    void Login(const SignInProvider& provider, Task<> task);
    void OnAccountChanged();

    bool isWaiting = false;
};
DESCRIBE_DERIVED(
    LoginUI, BaseUI, OnClickLoginGooglePlay, OnClickLoginApple, OnClickLoginGoogle, OnClickLoginEmail)

}
