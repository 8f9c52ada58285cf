/*
 * Builds the paths of replays, each from a folder and ids that pass through
 * Files::RequirePlainFileName first, and empties the folders that hold them.
 */
#include "src/shared/replay/ReplayFolders.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "src/shared/level/files/StockFolder.h"

namespace Brastel::ReplayFolders {

namespace {

// The version is joined to the level id as it stands: level "cave", Suffix(3) and run "r7" give
// folder + "/cave-3/r7.replay", and an empty version gives folder + "/cave/r7.replay".
std::string FileIn(
    const std::string& folder, const std::string& levelId, const std::string& version,
    const std::string& runId) {
    return folder + "/" + Files::RequirePlainFileName(levelId) + version + "/" +
           Files::RequirePlainFileName(runId) + ".replay";
}

std::string Suffix(int32_t levelVersion) { return "-" + std::to_string(levelVersion); }

void Clear(const std::string& folder) {
    // Caught here, so that a folder that can't be deleted doesn't keep the caller from clearing
    // the next one.
    try {
        Files::DeleteFolder(folder);
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
}

}

std::string GetLocalFilePath(const std::string& levelId, int32_t levelVersion, const std::string& runId) {
    return FileIn(GetLocalFolderPath(), levelId, Suffix(levelVersion), runId);
}

std::string GetEditorFilePath(const std::string& levelId, const std::string& runId) {
    return FileIn(GetEditorFolderPath(), levelId, "", runId);
}

std::string GetDownloadedFilePath(
    const std::string& levelId, int32_t levelVersion, const std::string& runId) {
    return FileIn(GetDownloadedFolderPath(), levelId, Suffix(levelVersion), runId);
}

std::string GetStockFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group) {
    // No slash is put in between, so what GetStockFolder returns has to end with its own
    // separator.
    return GetStockFolder(group, "Replays") + Files::RequirePlainFileName(levelId) + Suffix(levelVersion) +
           ".bytes";
}

std::string GetStockRunFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group) {
    return GetStockFolder(group, "Runs") + Files::RequirePlainFileName(levelId) + Suffix(levelVersion) +
           ".bytes";
}

void ClearLocalAndEditorReplays() {
    Clear(GetLocalFolderPath());
    Clear(GetEditorFolderPath());
}

void ClearDownloadedReplays() { Clear(GetDownloadedFolderPath()); }

}
