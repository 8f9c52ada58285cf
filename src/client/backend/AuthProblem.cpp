/*
 * Picks the localized text for a failed sign-in or link by the refusal found in the exception. An
 * error that is no refusal leaves the code at NONE and gets, like PROVIDER_UNAVAILABLE, the text
 * for unknown errors.
 */
#include "src/client/backend/AuthProblem.h"

#include "src/client/backend/Auth.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string GetAuthProblem(std::exception_ptr error) {
    AuthError code{};
    TryGetAuthError(error, code);
    switch (code) {
        case AuthError::INVALID_CREDENTIAL:
            return Localization::Get("login_refused");
        case AuthError::TOO_MANY_ATTEMPTS:
            return Localization::Get("login_too_often");
        case AuthError::CREDENTIAL_ALREADY_IN_USE:
            return Localization::Get("link_already_used");
        case AuthError::MALFORMED_REQUEST:
            return Localization::Get("email_invalid");
        default:
            return Localization::Get("result_unknown_error");
    }
}

}
