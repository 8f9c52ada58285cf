/*
 * Turns the ids of a run into a local file path, downloading and unpacking the replay when it
 * isn't there yet. LoadReplay answers at once for unusable ids and for files that exist. Otherwise
 * two waits share one download: the first unpacks it however long it takes, the second answers the
 * caller within the time limit.
 */
#include "src/client/session/levels/ReplayLoaderController.h"

#include <limits>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Gzip.h"
#include "src/client/backend/CloudStorage.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayLoaderController)

namespace {

constexpr float REPLAY_TIMEOUT = 15;

// Empty for ids that can't be those of a run.
std::string PathOf(const std::string& levelId, int32_t levelVersion, const std::string& runId) try {
    return runId.empty() ? "" : ReplayFolders::GetDownloadedFilePath(levelId, levelVersion, runId);
} catch (const ArgumentError&) {
    // LoadReplay reports the empty path as an unavailable replay and downloads nothing.
    return "";
}

Task<> StartDownload(const std::string& objectPath, const std::string& filePath) {
    Files::MakeFolder(Folders::Cache());
    return CloudStorage::Instance().Download(objectPath, filePath);
}

ReplayLoaderResult WhyNot(std::exception_ptr exception) {
    StorageError code;
    // Only a missing object means that the replay is gone. Whatever else went wrong counts as a
    // failed download.
    const bool isGone = TryGetStorageError(exception, code) && code == StorageError::ErrorObjectNotFound;
    return isGone ? ReplayLoaderResult::ERROR_REPLAY_UNAVAILABLE
                  : ReplayLoaderResult::ERROR_DOWNLOADING_REPLAY;
}

// The file gets its name once it is whole.
std::exception_ptr Unpack(const std::string& packed, const std::string& path) try {
    Files::Write(path, Gzip::Decompress(Files::Read(packed), Replay::LARGEST_FILE));
    return nullptr;
} catch (...) {
    return std::current_exception();
}

}

void ReplayLoaderController::LoadReplay(
    const std::string& levelId, int32_t levelVersion, const std::string& runId, Callback callback) {
    using enum ReplayLoaderResult;
    const std::string level = levelId + "-" + std::to_string(levelVersion);
    Log::Info(
        "loading replay runId=" + runId + " levelId=" + levelId +
        " levelVersion=" + std::to_string(levelVersion));
    // It opens a screen: what comes after a restart must not.
    if (DataController::FindInstance()) callback = InThisSession(std::move(callback));
    const std::string path = PathOf(levelId, levelVersion, runId);
    if (path.empty()) return callback(ERROR_REPLAY_UNAVAILABLE, "", nullptr);
    if (Files::Exists(path)) return callback(SUCCESS, path, nullptr);

    const std::string packed = Files::TemporaryPath();
    Task<> download;
    try {
        // A throw here comes before the spinner opens, so the early return has none to close.
        download = StartDownload("replays/" + level + "/" + runId + ".replay", packed);
    } catch (...) {
        return callback(ERROR_DOWNLOADING_REPLAY, "", std::current_exception());
    }
    SpinnerController::Instance().Open();
    // What comes too late for this call is there for the next.
    auto failure = std::make_shared<std::exception_ptr>();
    // This wait has no limit. With a download of 20 seconds the caller hears of a failure after
    // 15, but the file is still unpacked at 20, and the next call finds it by its path. The packed
    // file is deleted however the download ended.
    TaskRunner::Instance().Run<NoResult>(
        download, std::numeric_limits<float>::infinity(),
        [=](std::optional<NoResult> done, std::exception_ptr) {
            if (done) *failure = Unpack(packed, path);
            Files::Delete(packed);
        });
    // Has to be answered after the wait above, as it reads the failure which that one sets and
    // hands out the path which that one fills.
    TaskRunner::Instance().Run<NoResult>(
        download, REPLAY_TIMEOUT, [=](std::optional<NoResult> done, std::exception_ptr exception) {
            SpinnerController::Instance().Close();
            if (!done) return callback(WhyNot(exception), "", exception);
            if (*failure) return callback(ERROR_DECOMPRESSING_REPLAY, "", *failure);
            callback(SUCCESS, path, nullptr);
        });
}

}
