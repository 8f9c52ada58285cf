// Where level files are named, written and read. What fails is logged and handed to the caller, who tells the
// player.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Error.h"
#include "engine/files/Bytes.h"

namespace Brastel {

struct LevelData;
struct LevelShareData;

BRASTEL_ERROR(UnsupportedLevelVersionException)

namespace LevelDataSerializer {

// Ways of writing levels, which developers compare on their page of switches. What isn't compressed can't be
// read again.
enum class LevelWriter : int32_t {
    STANDARD,
    PLAIN,
    DIRECT,  // not compressed
    BUFFERED,
    IN_MEMORY,
    DIRECT_IN_MEMORY,  // not compressed
    JSON,
    COUNT
};
inline LevelWriter SerializationPerformanceTest{};

// These throw an ArgumentError for an id that isn't a plain file name.
std::string GetLocalFolderPath();
std::string GetLocalFilePath(const std::string& levelId);
std::string GetDownloadedFolderPath();
std::string GetDownloadedFilePath(const std::string& levelId, int32_t levelVersion);
std::string GetShareFilePath(const std::string& levelName);
// An address of the content, not a path.
std::string GetStockFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group);

bool IsVersionSupported(int32_t serializationVersion);

// Whether the level's local file was written. A failure leaves the old file as it was; an InvalidDataError
// means that the level is too large to be read again.
bool Save(const LevelData& levelData, std::exception_ptr& error);
// The same without holding up a frame: the level as it is now is compressed and written in the background.
// `then` comes on the main thread with what went wrong, if anything.
void SaveInBackground(const LevelData& levelData, std::function<void(std::exception_ptr)> then);
void FinishSaving();  // waits for it: whoever reads a file that may just be written calls it first
// Null, without an error, when there is no such file.
std::shared_ptr<LevelData> LoadLocalLevelData(const std::string& levelId, std::exception_ptr& error);
std::shared_ptr<LevelData> LoadDownloadedLevelData(
    const std::string& levelId, int32_t levelVersion, std::exception_ptr& error);
std::shared_ptr<LevelData> LoadLevelDataFromFile(const std::string& filePath, std::exception_ptr& error);
// As files hold it; also for the tools that make the built-in levels.
Bytes ToBytes(const LevelData& levelData);
// From such bytes.
std::shared_ptr<LevelData> LoadStockLevelData(ByteSpan buffer, std::exception_ptr& error);

// The same for share files, which are named after the level.
bool Save(const LevelShareData& levelShareData, std::exception_ptr& error);
std::shared_ptr<LevelShareData> LoadLevelShareData(const std::string& filePath, std::exception_ptr& error);

// Delete the folders with everything in them.
void ClearLocalLevels();
void ClearDownloadedLevels();

}
}
