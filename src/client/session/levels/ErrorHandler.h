// Tells the player why a level or a replay can't be had.
#pragma once

#include <exception>
#include <functional>

#include "src/client/backend/ReplayLoaderResult.h"
#include "src/client/session/levels/LevelLoaderController.h"

namespace Brastel::ErrorHandler {

// Whether a level can't be read because a newer game has written it.
bool IsFromNewerVersion(std::exception_ptr exception);
// The callbacks run when the player has closed the alert with the button of that name.
void HandleLevelLoaderError(
    LevelLoaderResult result, std::exception_ptr exception, std::function<void()> callback = nullptr);
// For files of the player's own, and those that others have sent.
void HandleLevelFileError(std::exception_ptr exception, std::function<void()> callback = nullptr);
void HandleLevelLoaderErrorWithRetry(
    LevelLoaderResult result, std::exception_ptr exception, std::function<void()> retryCallback,
    std::function<void()> cancelCallback);
void HandleReplayLoaderError(
    ReplayLoaderResult result, std::exception_ptr exception, std::function<void()> callback = nullptr);
// A replay that is there can't be read. The player goes on without it.
void ShowReplayError(std::exception_ptr exception);

}
