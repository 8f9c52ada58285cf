// Where replays and the lists of runs lie. Ids of levels and runs may come from other players: one that is no
// plain file name gives an ArgumentError instead of a path.
#pragma once

#include <string>

#include "engine/files/Folders.h"

namespace Brastel::ReplayFolders {

// Of runs on finished levels, of test runs on own levels, and of others' runs.
inline std::string GetLocalFolderPath() { return Folders::Data() + "/replays/local"; }
inline std::string GetEditorFolderPath() { return Folders::Data() + "/replays/editor"; }
inline std::string GetDownloadedFolderPath() { return Folders::Data() + "/replays/downloaded"; }

std::string GetLocalFilePath(const std::string& levelId, int32_t levelVersion, const std::string& runId);
std::string GetEditorFilePath(const std::string& levelId, const std::string& runId);
std::string GetDownloadedFilePath(const std::string& levelId, int32_t levelVersion, const std::string& runId);
// The run of its author, for a built-in level: an address of the content, not a path.
std::string GetStockFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group);
// The same run as a stream of snapshots, which servers send into races.
std::string GetStockRunFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group);

// With everything in them. What can't be deleted is logged.
void ClearLocalAndEditorReplays();
void ClearDownloadedReplays();

}
