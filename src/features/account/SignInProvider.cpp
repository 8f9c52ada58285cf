/*
 * Asks an outside account for proof of who the player is and reports what fails, with a short code
 * per provider. AskForProof and AwaitCovered each open the spinner and close it before passing the
 * answer on, so the callback may open dialogs of its own.
 */
#include "src/features/account/SignInProvider.h"

#include "src/client/backend/Auth.h"
#include "src/client/backend/AuthProblem.h"
#include "src/client/backend/platform/AppleSignInController.h"
#include "src/client/backend/platform/OutsideAccount.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

void ShowProblemCode(const char* problemText, const std::string& code, const std::string& detail = "") {
    AlertController::Instance().Open(Localization::Get(problemText, code), detail, {AlertButton::Ok()});
}

}

void SignInProvider::AskForProof(const char* problemText, Callback callback) const {
    SpinnerController::Instance().Open();
    // The provider is copied, as the answer may come after this call has returned. Of
    // `problemText` only the pointer is kept, so the text must live on until then, as a literal
    // does.
    const auto finish = [=, provider = *this](
                            const std::string& proof, const std::string& nonce, const std::string& problem) {
        SpinnerController::Instance().Close();
        if (!problem.empty()) return ShowProblemCode(problemText, provider.errorCode, problem);
        if (proof.empty()) return ShowProblemCode(problemText, provider.emptyCode);
        callback(proof, nonce);
    };
    // Compares the text of the ids, not their addresses.
    if (id == std::string_view(Constants::APPLE_PROVIDER_ID)) return AppleSignInController::Login(finish);
    OutsideAccount::Of(id).SignIn(false, "", [finish](const std::string& proof, const std::string& problem) {
        finish(proof, "", problem);
    });
}

void SignInProvider::ShowProblem(const char* problemText, std::exception_ptr error) const {
    // Only tells the two cases apart: for GOOGLE_PROVIDER an error of the sign-in service shows
    // G2, anything else G3.
    AuthError code{};
    ShowProblemCode(
        problemText, TryGetAuthError(error, code) ? refusedCode : failedCode, GetAuthProblem(error));
}

void AwaitCovered(Task<> task, std::function<void(std::exception_ptr error)> callback, float timeout) {
    SpinnerController::Instance().Open();
    TaskRunner::Instance().Run<NoResult>(task, timeout, [=](auto, std::exception_ptr error) {
        SpinnerController::Instance().Close();
        callback(error);
    });
}

}
