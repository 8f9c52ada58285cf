// The ways to sign in, with what signing in and tying an account to the player's own have in common: asking
// for the proof, waiting for the server, and telling what went wrong.
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "engine/base/Task.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

// With the name that the statistics have for it, and the codes by which players tell support what went wrong:
// the account elsewhere had an error, it gave no proof, the server has refused, or anything else.
struct SignInProvider {
    const char *id, *method, *errorCode, *emptyCode, *refusedCode, *failedCode;

    // Covers the screen until the account elsewhere has answered. Only Apple's proof comes with a nonce.
    using Callback = std::function<void(const std::string& proof, const std::string& nonce)>;
    void AskForProof(const char* problemText, Callback callback) const;
    // `problemText` has a place for the code.
    void ShowProblem(const char* problemText, std::exception_ptr error) const;
};

inline constexpr SignInProvider GAMES_PROVIDER{
    Constants::GOOGLE_PLAY_PROVIDER_ID, "google_play", "GP1", "GP2", "GP3", "GP4"};
inline constexpr SignInProvider APPLE_PROVIDER{Constants::APPLE_PROVIDER_ID, "apple", "A1", "A1", "A2", "A3"};
inline constexpr SignInProvider GOOGLE_PROVIDER{
    Constants::GOOGLE_PROVIDER_ID, "google", "G1", "G1", "G2", "G3"};
inline constexpr SignInProvider EMAIL_PROVIDER{Constants::PASSWORD_PROVIDER_ID, "email", "", "", "E1", "E2"};

// Covers the screen until the server has answered, for some minutes at most.
void AwaitCovered(
    Task<> task, std::function<void(std::exception_ptr error)> callback,
    float timeout = FirebaseManager::VERY_LONG_TIMEOUT);

}
