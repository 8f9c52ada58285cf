/*
 * Turns failures with levels and replays into alerts or toasts, and logs the exception behind
 * them. Level errors go through ShowLevelError, which has a text of its own for files from a newer
 * game and passes the others on to Show. Replay loader errors go to Show directly, where the kind
 * of exception decides how much the player reads. The callers' callbacks travel along inside the
 * buttons.
 */
#include "src/client/session/levels/ErrorHandler.h"

#include "engine/base/Error.h"
#include "engine/base/ExceptionText.h"
#include "engine/base/Log.h"
#include "src/client/backend/CloudStorage.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/ReplayErrors.h"
#include "src/shared/texts/Localization.h"

namespace Brastel::ErrorHandler {

namespace {

// An exception_ptr can't be asked for its type, so it is thrown again and caught. Types derived
// from T count as well; null is no T.
template <class T>
bool IsA(std::exception_ptr exception) {
    if (!exception) return false;
    try {
        std::rethrow_exception(exception);
    } catch (const T&) {
        return true;
    } catch (...) {
        return false;
    }
}

void LogException(std::exception_ptr exception) {
    if (exception) Log::Error(ExceptionText(exception));
}

// What the storage or a slow connection calls its trouble is for the log: players read what to do.
void Show(const std::string& text, std::exception_ptr exception, std::vector<AlertButton> buttons) {
    LogException(exception);
    StorageError code;
    const bool isFromStorage = TryGetStorageError(exception, code);
    if (code == StorageError::ErrorObjectNotFound) {
        AlertController::Instance().Open(text, std::move(buttons));
    } else if (isFromStorage || IsA<TimeoutError>(exception)) {
        AlertController::Instance().Open(text, Localization::Get("result_unknown_error"), std::move(buttons));
    } else {
        // Here the alert gets the exception itself, unlike in the branches above.
        AlertController::Instance().Open(text, exception, std::move(buttons));
    }
}

void ShowLevelError(const std::string& text, std::exception_ptr exception, std::vector<AlertButton> buttons) {
    // Show does its own logging, so the exception is logged below only on the path that doesn't
    // reach it. The caller's text is dropped there, but its buttons stay.
    if (!IsFromNewerVersion(exception)) return Show(text, exception, std::move(buttons));
    LogException(exception);
    AlertController::Instance().Open(Localization::Get("unsupported_level_format"), std::move(buttons));
}

}

bool IsFromNewerVersion(std::exception_ptr exception) {
    return IsA<UnsupportedLevelVersionException>(exception);
}

void HandleLevelLoaderError(
    LevelLoaderResult result, std::exception_ptr exception, std::function<void()> callback) {
    ShowLevelError(GetText(result), exception, {AlertButton::Ok(std::move(callback))});
}

void HandleLevelFileError(std::exception_ptr exception, std::function<void()> callback) {
    ShowLevelError(Localization::Get("open_level_error"), exception, {AlertButton::Ok(std::move(callback))});
}

void HandleLevelLoaderErrorWithRetry(
    LevelLoaderResult result, std::exception_ptr exception, std::function<void()> retryCallback,
    std::function<void()> cancelCallback) {
    // Trying again can't bring back a level that isn't there, so the alert has a single button,
    // and that runs the cancel callback.
    if (result == LevelLoaderResult::NOT_FOUND) {
        return HandleLevelLoaderError(result, exception, std::move(cancelCallback));
    }
    ShowLevelError(
        GetText(result), exception,
        {AlertButton::Retry(std::move(retryCallback)), AlertButton::Cancel(std::move(cancelCallback))});
}

void HandleReplayLoaderError(
    ReplayLoaderResult result, std::exception_ptr exception, std::function<void()> callback) {
    // Skips ShowLevelError, whose check for a newer version knows only the exception for levels.
    Show(GetText(result), exception, {AlertButton::Ok(std::move(callback))});
}

// Uses toasts and takes no callback, so the caller carries on without waiting for the player.
void ShowReplayError(std::exception_ptr exception) {
    LogException(exception);
    if (IsA<UnsupportedReplayVersionException>(exception)) {
        ShowToast("unsupported_replay_format");
    } else {
        ToastController::Instance().Show(Localization::Get("replay_error"), exception);
    }
}

}
