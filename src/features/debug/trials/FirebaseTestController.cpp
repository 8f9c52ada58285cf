/*
 * Checks step by step whether the backend can be reached, and shows each outcome on a label and in
 * the log. The check signs in if need be, waits for the database to report a connection, and then
 * swaps the start view for the one with the number. Reading and counting up work on one document
 * and share currentValue. Every wait has the same time limit, so a silent server ends in an error
 * message too.
 */
#include "src/features/debug/trials/FirebaseTestController.h"

#include "engine/base/Log.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/shared/core/TaskRunner.h"

namespace Brastel {

REGISTER_COMPONENT(FirebaseTestController)

namespace {

constexpr const char* DOCUMENT = "test/test";
const std::string UNRESOLVED = "Could not resolve all Firebase dependencies: ";

}

void FirebaseTestController::ShowInfo(const std::string& text) {
    Log::Info(text);
    statusLabel->SetText(text);
}

void FirebaseTestController::ShowError(const std::string& text) {
    Log::Error(text);
    statusLabel->SetText(text);
}

void FirebaseTestController::After(
    const Task<>& task, const std::string& problem, std::function<void()> then) {
    // A failed task and an exceeded time limit both arrive as `error`, so `then` runs only after
    // success.
    TaskRunner::Instance().Run<NoResult>(
        task, FirebaseManager::TIMEOUT, [this, problem, then](auto, std::exception_ptr error) {
            if (error) return ShowError(problem + ExceptionText(error));
            then();
        });
}

void FirebaseTestController::OnClickCheckDependencies() {
    // Without an address no request could succeed, so this is settled before the sign-in.
    if (GetServerUrl().empty()) return ShowError(UNRESOLVED + "there is no server");
    // A user who is signed in already is kept; the anonymous sign-in is only for when there is
    // none.
    if (Auth::Instance().CurrentUser()) return Connect();
    After(Auth::Instance().SignInAnonymously(), UNRESOLVED, [this] { Connect(); });
}

void FirebaseTestController::Connect() {
    TaskSource<> connected;
    // The first report may be false while the connection is being made, so only true completes the
    // task. The listener is kept in a member, since it has to outlast this method.
    connection = LiveDatabase::Instance().Listen(".info/connected", [connected](const Json& value) mutable {
        if (value.ToBool()) connected.Complete();
    });
    After(connected.GetTask(), UNRESOLVED, [this] {
        ShowInfo("Firebase available");
        startGo->SetActive(false);
        readyGo->SetActive(true);
    });
}

void FirebaseTestController::FetchValue() {
    ShowInfo("Fetching value...");
    TaskSource<Json> read;
    // The completion callback below holds the listener too, so listening goes on until the answer
    // or the time limit has been dealt with, and no longer than that callback lives.
    const auto listener = std::make_shared<LiveDatabaseListener>(LiveDatabase::Instance().Listen(
        DOCUMENT, [read](const Json& document) mutable { read.Complete(document); }));
    TaskRunner::Instance().Run<Json>(
        read.GetTask(), FirebaseManager::TIMEOUT,
        [this, listener](const std::optional<Json>& document, std::exception_ptr error) {
            // A failed wait, an absent document and an unreadable value all end in the one catch.
            // The error is looked at first, because the document may be empty when there is one.
            try {
                if (error) std::rethrow_exception(error);
                if (document->IsNone())
                    throw MissingValueError("the document isn't there, or nobody answers");
                currentValue = (*document)["value"].ToInt64();
                ShowInfo("Current value: " + std::to_string(currentValue));
            } catch (...) {
                ShowError("Fetch value failed: " + Log::CurrentException());
            }
        });
}

void FirebaseTestController::IncreaseValue() {
    ShowInfo("Increasing value...");
    // Counts from the last number read or written; with nothing fetched yet that is 0, and 1 is
    // written. The sum is unsigned because signed overflow is undefined: 9223372036854775807 is
    // followed by -9223372036854775808.
    const auto next = int64_t(uint64_t(currentValue) + 1);  // the last one is followed by the first
    After(
        LiveDatabase::Instance().Write(DOCUMENT, Json::Record({{"value", next}})),
        "Increase value failed: ", [this, next] {
            // Taken over only once the write has succeeded, so after a failure the next click
            // tries the same number again.
            currentValue = next;
            ShowInfo("Value increased: " + std::to_string(currentValue));
        });
}

}
