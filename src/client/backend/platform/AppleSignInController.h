// Signing in with Apple. The proof contains the hash of a random text that only we know, so that nobody can
// use it a second time.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Brastel::AppleSignInController {

// The proof and the random text behind it, or else an error.
using Callback =
    std::function<void(const std::string& proof, const std::string& rawNonce, const std::string& error)>;

void QuickLogin(Callback callback);  // without asking the player
void Login(Callback callback);

std::string GenerateRandomString(int length);
std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce);  // in hexadecimal digits

}
