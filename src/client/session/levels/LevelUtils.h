// What players do with their own levels: save, copy, import, upload, download and delete them.
//
// A level lives in four places: the list of own levels, its file, the editor's runs with the replay of its
// author, and the backend. Everything that changes one of them for a whole level goes through here, so that
// they agree. The player is told about what fails; callers hear of success alone, on the main thread.
#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Brastel {

struct Level;
struct LevelData;
struct LevelShareData;
struct LocalLevel;
struct RankedLevel;
struct StockLevel;

namespace LevelUtils {

// What the operation made: the entry of the list and the level.
using Callback = std::function<void(std::shared_ptr<LocalLevel>, std::shared_ptr<LevelData>)>;

// Adds the entry to the list if its id is new. False when the level's file couldn't be written.
bool SaveLevel(std::shared_ptr<LocalLevel> localLevel, const LevelData& levelData);
// The same without holding up a frame. Whoever reads the file next calls LevelDataSerializer::FinishSaving.
void SaveLevelInBackground(
    std::shared_ptr<LocalLevel> localLevel, const LevelData& levelData,
    std::function<void()> saved = nullptr);
// As another level with a new id, and a copy of the author's run. While the left Control key is held it keeps
// its dates and its author.
void SaveLevelAsNew(const LocalLevel& localLevel, std::shared_ptr<LevelData> levelData, Callback callback);
// Gives this very level another id and version. For developers.
void SaveLevelAsOtherId(
    std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData, const std::string& levelId,
    int32_t levelVersion, Callback callback);

// Takes in a share file, and asks before it replaces a level.
void ImportLevel(const std::string& filePath, Callback callback);
void ImportLevelInternal(const LevelShareData& levelShareData, bool importAsNew, Callback callback);
// Makes a built-in level one that the player can change.
void ImportStockLevel(const StockLevel& stockLevel, std::shared_ptr<LevelData> levelData, Callback callback);

// Whether its author may change it: not from the choice as a daily level to the end of its day. Says so.
bool CheckUnlocked(const Level& level);
// Called back only when the backend took it. `onOutdated` follows when that has a version which isn't older,
// or others know this one as another level; without it the player is told.
void UploadLevel(
    const LocalLevel& localLevel, std::function<void()> callback, std::function<void()> onOutdated = nullptr);
void UploadRankedLevel(
    const LocalLevel& localLevel, std::function<void()> callback, std::function<void()> onOutdated = nullptr);

// Into the list of own levels, unless it is there already. With `increaseVersion` the copy gets the version
// that its next upload needs.
void DownloadLevel(const Level& level, bool increaseVersion, Callback callback);
void DownloadLevel(const RankedLevel& rankedLevel, bool increaseVersion, Callback callback);
void DownloadLevel(const std::string& levelId, int32_t levelVersion, bool increaseVersion, Callback callback);
// The version `originalVersion` of the level, as `localLevel`.
void DownloadLevel(std::shared_ptr<LocalLevel> localLevel, int32_t originalVersion, Callback callback);

// The runs that the player made in the editor stay.
void DeleteLevel(const LocalLevel& localLevel);

// Writes the files of a built-in level into the content folder, for developers who make one of their own.
void SaveStockLevel(const LocalLevel& localLevel);
std::string GetStockLevelFilePath(const LocalLevel& localLevel);
std::string GetStockLevelDataFilePath(const LocalLevel& localLevel);
std::string GetStockLevelReplayFilePath(const LocalLevel& localLevel);
std::string GetStockLevelThumbnailFilePath(const LocalLevel& localLevel);

}
}
