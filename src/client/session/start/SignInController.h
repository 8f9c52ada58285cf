// Signs the player in at the start, without asking: by the games account of the device, by Apple, or else to
// the account that belongs to the device.
//
//     while (!Auth::Instance().CurrentUser()) {
//         Routine login = SignInController::Instance().Login();
//         co_await std::move(login);
//     }
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

class SignInController : public Singleton<SignInController> {
public:
    Routine Login();  // one attempt. Players are told of a failure; it then ends when they want another try
    void SignOut();   // here and with all other accounts

private:
    bool appleQuickLoginDisabled = false;  // the server doesn't take it
};

}
