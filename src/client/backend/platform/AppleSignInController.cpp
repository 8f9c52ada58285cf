/*
 * Signs in through the OutsideAccount registered for Apple, with a new random text for each
 * attempt. The provider gets only its SHA-256 hash, while the callback gets the text itself beside
 * the proof, so that whoever checks the proof can hash it and compare.
 */
#include "src/client/backend/platform/AppleSignInController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/Text.h"
#include "engine/files/Cipher.h"
#include "src/client/backend/platform/OutsideAccount.h"
#include "src/shared/records/Constants.h"

namespace Brastel::AppleSignInController {

namespace {

constexpr int NONCE_LENGTH = 32;
constexpr std::string_view NONCE_CHARSET = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";

void SignIn(bool quick, Callback callback) {
    const std::string nonce = GenerateRandomString(NONCE_LENGTH);
    OutsideAccount::Of(Constants::APPLE_PROVIDER_ID)
        .SignIn(
            quick, GenerateSHA256NonceFromRawNonce(nonce),
            [=](const std::string& proof, const std::string& problem) {
                // A proof decides: if there is one, a problem told with it is ignored.
                if (!proof.empty()) return callback(proof, nonce, "");
                // With neither proof nor problem this text steps in, so a failure never arrives
                // with an empty error.
                const std::string error = problem.empty() ? "Credential is null" : problem;
                Log::Warning(
                    std::string(quick ? "quick login" : "login") + " with apple error: " + ToLower(error));
                callback("", "", error);
            });
}

}

void QuickLogin(Callback callback) { SignIn(true, std::move(callback)); }
void Login(Callback callback) { SignIn(false, std::move(callback)); }

// Bytes beyond the alphabet are skipped, so that each character is as likely as any other.
std::string GenerateRandomString(int length) {
    std::string text;
    while (int(text.size()) < length) {
        // The alphabet has 64 characters, so about one byte in four passes: 16 bytes give some 4
        // characters, and 32 take about eight rounds.
        for (uint8_t byte : Random::SecureBytes(16)) {
            if (byte < NONCE_CHARSET.size() && int(text.size()) < length) text += NONCE_CHARSET[byte];
        }
    }
    return text;
}

std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce) {
    static constexpr char DIGITS[] = "0123456789abcdef";
    std::string text;
    // The high half comes first: 0xA7 becomes "a7". The 32 bytes of the hash give 64 digits.
    for (uint8_t byte : Sha256(AsBytes(rawNonce))) text += {DIGITS[byte >> 4], DIGITS[byte & 15]};
    return text;
}

}
