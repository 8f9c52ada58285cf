/*
 * Carries out the buttons of the debug page: trials of the games account, of errors and restarts,
 * and switches for tests. The account buttons that reach the servers first ask the provider for a
 * proof, pass it to Auth and wait for the task through Await, whose callback gets a null error on
 * success. Failures there go through ShowProblem, which logs them before telling the user. The
 * switches change shared settings or static values directly, so their effect outlasts the page.
 */
#include "src/features/debug/DebugUI.h"

#include "engine/base/Log.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/platform/Consent.h"
#include "src/client/backend/platform/CrashReporter.h"
#include "src/client/backend/platform/OutsideAccount.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/EnableForAdmin.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/account/SignInProvider.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(DebugUI)

namespace {

// The test number runs from 0 to 3; raise this when the editor gets another one, or it can't be
// reached from here.
constexpr int32_t NEW_LEVEL_TEST_COUNT = 4;

OutsideAccount& GamesAccount() { return OutsideAccount::Of(GAMES_PROVIDER.id); }

void ShowText(const std::string& text) { ToastController::Instance().Show(text); }

// For what only the log has to say: whoever has pressed the button sees it too.
void Tell(const std::string& text) {
    Log::Info(text);
    ShowText(text);
}

// Only of use inside a catch block, since elsewhere there is no current exception to show.
void ShowException() {
    AlertController::Instance().Open(
        Localization::Get("generic_error"), std::current_exception(), {AlertButton::Ok()});
}

// Players get minutes for it. Here nobody wants to wait that long to see how it fails.
void Await(Task<> task, std::function<void(std::exception_ptr error)> callback) {
    // Covers the wait with a shorter limit than usual; the task is moved in, so the caller's own
    // is used up unless it was passed as a copy.
    AwaitCovered(std::move(task), std::move(callback), FirebaseManager::TIMEOUT);
}

// What went wrong with an account, in the log too.
void ShowProblem(const char* text, std::exception_ptr error) {
    Log::Error(ExceptionText(error));
    AuthError code{};
    // The code has a meaning only if the first call returned true, so the order of the two
    // conditions matters. An account that is already linked elsewhere gets its own message instead
    // of the general text.
    if (TryGetAuthError(error, code) && code == AuthError::CREDENTIAL_ALREADY_IN_USE) {
        return ShowAlert("link_already_used");
    }
    GAMES_PROVIDER.ShowProblem(text, error);
}

}

// --- The games account ------------------------------------------------------------------------------------

void DebugUI::SignInElsewhere(bool silently) {
    Log::Info(silently ? "signing in to the games account silently" : "signing in to the games account");
    // An empty proof is what counts as failure; the problem is appended to the message in both
    // cases.
    GamesAccount().SignIn(silently, "", [](const std::string& proof, const std::string& problem) {
        Tell("games account success=" + std::string(proof.empty() ? "False " : "True ") + problem);
    });
}

void DebugUI::OnClickGooglePlayLogout() {
    GamesAccount().SignOut();
    Tell("signed out of the games account");
}

void DebugUI::OnClickLoginGooglePlay() {
    // The proof and the nonce come as a pair and have to be passed on together.
    GAMES_PROVIDER.AskForProof("login_error", [this](const std::string& proof, const std::string& nonce) {
        const Task<> signIn = Auth::Instance().SignInWithProof(GAMES_PROVIDER.id, proof, nonce);
        Await(signIn, [this](std::exception_ptr error) {
            // After a failure the page stays open, so that another attempt can be made at once.
            if (error) return ShowProblem("login_error", error);
            Close();
            StartController::Instance().Logout(false);
        });
    });
}

void DebugUI::OnClickLinkGooglePlay() {
    // A link needs somebody who is signed in; without one the button does nothing and says
    // nothing.
    if (!Auth::Instance().CurrentUser()) return;
    GAMES_PROVIDER.AskForProof("link_error", [](const std::string& proof, const std::string& nonce) {
        const Task<> link = Auth::Instance().LinkProof(GAMES_PROVIDER.id, proof, nonce);
        Await(link, [](std::exception_ptr error) {
            if (error) return ShowProblem("link_error", error);
            ShowToast("link_success");
        });
    });
}

void DebugUI::OnClickUnlinkGooglePlay() {
    if (!Auth::Instance().CurrentUser()) return;
    // No proof is needed here, as the provider's id is enough to name the link that goes.
    Await(Auth::Instance().Unlink(GAMES_PROVIDER.id), [](std::exception_ptr error) {
        if (error) return ShowProblem("unlink_error", error);
        ShowToast("unlink_success");
    });
}

// --- Errors and restarts ----------------------------------------------------------------------------------

void DebugUI::OnClickTestException() {
    try {
        throw ArgumentError("Dummy exception");
    } catch (...) {
        // Both this and ShowException read the exception being handled, so they have to stay
        // within the catch block.
        Log::Error(Log::CurrentException());
        ShowException();
    }
}

void DebugUI::OnClickTestExceptionCrashlytics() {
    try {
        throw ArgumentError("Dummy exception (crash reporter)");
    } catch (...) {
        // A false result means that nothing took the report. The exception is shown to the
        // developer either way.
        if (!CrashReporter::Instance().Report(std::current_exception()))
            Tell("this program has no crash reporter");
        ShowException();
    }
}

// Leaves the handler as an exception on purpose, so nothing may be put around it here that would
// catch it.
void DebugUI::OnClickTestExceptionUncaught() { throw ArgumentError("Dummy exception (uncaught)"); }

void DebugUI::OnClickRestart() {
    Close();
    StartController::Instance().Restart();
}

void DebugUI::OnClickLogout() {
    // The page closes only after the question is confirmed; if it isn't, everything stays as it
    // was.
    Ask("logout_confirm", [this] {
        Close();
        StartController::Instance().Logout(true);
    });
}

// --- Switches ---------------------------------------------------------------------------------------------

void DebugUI::OnClickToggleCleanInterface() {
    // A reference into the stored settings, so flipping it changes them in place and Save has only
    // to write them.
    bool& isClean = LocalData::Instance().settings.general.cleanInterface;
    isClean = !isClean;
    LocalData::Save();
    // What depends on the switch is told to look at it again; otherwise the change wouldn't show
    // in objects that are already set up.
    EnableForAdmin::InitializeAll();
    ShowText(isClean ? "On" : "Off");
}

void DebugUI::OnClickToggleEditorNewLevelPerformanceTest() {
    auto* editor = object->GetScene().Root().GetInTree<RavuEditorScreen>(true);
    // Goes round: after 3 comes (3 + 1) % 4 = 0.
    editor->NewLevelPerformanceTest = (editor->NewLevelPerformanceTest + 1) % NEW_LEVEL_TEST_COUNT;
    ShowText("New level performance test: " + std::to_string(editor->NewLevelPerformanceTest));
}

void DebugUI::OnClickToggleEditorSerializationPerformanceTest() {
    using LevelDataSerializer::LevelWriter;
    // COUNT has to stay the last value of the enum, as it serves as the number of writers. The sum
    // is made in integers because the enum has no arithmetic of its own.
    const int32_t test =
        (int32_t(LevelDataSerializer::SerializationPerformanceTest) + 1) % int32_t(LevelWriter::COUNT);
    LevelDataSerializer::SerializationPerformanceTest = LevelWriter(test);
    ShowText("Serialization performance test: " + std::to_string(test));
}

void DebugUI::OnClickResetGDPRConsent() {
    // An empty result means success; otherwise it holds the message to show.
    const std::optional<Consent::Problem> problem = Consent::Instance().Reset();
    Tell(problem ? problem->message : "gdpr consent information reset");
}

}
