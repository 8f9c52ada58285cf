/*
 * Gets a level from one of three places: stock levels from the game's content, others from the
 * file downloaded earlier, or else from the cloud storage. LoadLevel chooses the place, and the
 * result goes to the callback with either the level or null. With a file that is already on the
 * device the callback runs before LoadLevel returns, otherwise later. The spinner is shown only
 * while content or storage is awaited.
 */
#include "src/client/session/levels/LevelLoaderController.h"

#include <limits>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/backend/CloudStorage.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LevelLoaderController)

namespace {

constexpr float LEVEL_TIMEOUT = 15;

// Does nothing when there is no spinner. Whoever shows it has to hide it again once the answer is
// there.
void ShowSpinner(bool shown) {
    SpinnerController* spinner = SpinnerController::FindInstance();
    if (spinner) shown ? spinner->Open() : spinner->Close();
}

}

std::string GetText(LevelLoaderResult result) {
    // The names of the enum are part of the text keys: NOT_FOUND reads "level_loader_not_found". A
    // new value needs a text of that name.
    return Localization::Get("level_loader_" + ToLower(EnumName(result)));
}

void LevelLoaderController::LoadLevel(const std::string& levelId, int32_t levelVersion, Callback callback) {
    Log::Info("loading level levelId=" + levelId + " levelVersion=" + std::to_string(levelVersion));
    // It opens a screen: what comes after a restart must not.
    if (DataController::FindInstance()) callback = InThisSession(std::move(callback));
    if (const StockLevel* stock = GetCatalogues().levels.Find(levelId)) {
        return LoadStockLevel(*stock, levelVersion, std::move(callback));
    }
    LevelLoaderResult result = LevelLoaderResult::SUCCESS;
    std::shared_ptr<LevelData> levelData;
    std::exception_ptr exception;
    try {
        levelData = LevelDataSerializer::LoadDownloadedLevelData(levelId, levelVersion, exception);
        // A file from a newer game isn't damaged, so it is neither deleted nor fetched again but
        // reported below.
        if (!levelData && !ErrorHandler::IsFromNewerVersion(exception)) {
            // Not there yet, or damaged: the storage has a whole one.
            Files::Delete(LevelDataSerializer::GetDownloadedFilePath(levelId, levelVersion));
            // The callback is copied and not moved: if Download throws, the catch below still has
            // to call it.
            return Download(levelId, levelVersion, callback);
        }
        if (!levelData) result = LevelLoaderResult::ERROR_PARSING_DOWNLOADED_LEVEL;
    } catch (...) {
        result = LevelLoaderResult::ERROR_DOWNLOADING_LEVEL;
        exception = std::current_exception();
    }
    callback(result, levelData, exception);
}

void LevelLoaderController::LoadStockLevel(const StockLevel& level, int32_t levelVersion, Callback callback) {
    ShowSpinner(true);
    // The version asked for goes into the path, while the id and the group come from the
    // catalogue.
    std::string address = LevelDataSerializer::GetStockFilePath(level.id, levelVersion, level.group);
    Content::Current().Load<Bytes>(address).OnCompleted(
        [self = Ref(this), callback = std::move(callback)](ContentLoadHandle<Bytes> handle) {
            // The controller is gone: the handle still has to be released, but nobody is called
            // back.
            if (!self) return handle.Release();
            ShowSpinner(false);
            // The pointer is taken before the release and keeps its share of the bytes while they
            // are parsed.
            std::shared_ptr<Bytes> bytes = handle.Result();
            handle.Release();
            if (!bytes) return callback(LevelLoaderResult::ERROR_LOADING_STOCK_LEVEL, nullptr, nullptr);
            std::exception_ptr exception;
            auto levelData = LevelDataSerializer::LoadStockLevelData(*bytes, exception);
            callback(
                levelData ? LevelLoaderResult::SUCCESS : LevelLoaderResult::ERROR_PARSING_STOCK_LEVEL,
                levelData, exception);
        });
}

void LevelLoaderController::Download(const std::string& levelId, int32_t levelVersion, Callback callback) {
    const std::string path = LevelDataSerializer::GetDownloadedFilePath(levelId, levelVersion);
    const std::string partial = Files::TemporaryPath();
    Files::MakeFolder(LevelDataSerializer::GetDownloadedFolderPath());
    Files::MakeFolder(Folders::Cache());
    // Version 3 of the level "abc" is stored as "levels/abc-3.level". It is written to a temporary
    // path, so that a half-finished file never stands under the name that LoadLevel looks for.
    Task<> download = CloudStorage::Instance().Download(
        "levels/" + levelId + "-" + std::to_string(levelVersion) + ".level", partial);
    ShowSpinner(true);

    // The file gets its name once it is whole, even when nobody waits for it any more.
    constexpr float FOREVER = std::numeric_limits<float>::infinity();
    TaskRunner::Instance().Run<NoResult>(
        download, FOREVER, [=](std::optional<NoResult> done, std::exception_ptr) {
            done ? Files::Move(partial, path) : Files::Delete(partial);
        });
    // A second wait on the same download, this one for the player. It reads the file under its
    // final name, so it relies on the move above having been done. When its time runs out, the
    // callback gets an error while the download may still finish, and a later LoadLevel then finds
    // the file.
    TaskRunner::Instance().Run<NoResult>(
        download, LEVEL_TIMEOUT, [=](std::optional<NoResult> done, std::exception_ptr exception) {
            ShowSpinner(false);
            if (!done) {
                StorageError code;
                // Only an object missing from the storage counts as NOT_FOUND, for which
                // ErrorHandler offers no retry. Other failures, a timeout among them, remain worth
                // another attempt.
                const bool isGone =
                    TryGetStorageError(exception, code) && code == StorageError::ErrorObjectNotFound;
                return callback(
                    isGone ? LevelLoaderResult::NOT_FOUND : LevelLoaderResult::ERROR_DOWNLOADING_LEVEL,
                    nullptr, exception);
            }
            // A file that can't be read is reported and not fetched again here, which keeps a
            // damaged one in the storage from causing endless downloads. The next LoadLevel
            // deletes it and tries anew, unless it comes from a newer game.
            auto levelData = LevelDataSerializer::LoadDownloadedLevelData(levelId, levelVersion, exception);
            callback(
                levelData ? LevelLoaderResult::SUCCESS : LevelLoaderResult::ERROR_PARSING_DOWNLOADED_LEVEL,
                levelData, exception);
        });
}

}
