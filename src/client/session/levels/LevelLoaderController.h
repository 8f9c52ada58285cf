// Gives any screen the content of a level that the player doesn't own, by its id and version: one that came
// with the game, one that was downloaded before, or one from the hosted storage.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Describe.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct LevelData;
struct StockLevel;

DESCRIBED_ENUM(
    LevelLoaderResult, SUCCESS, NOT_FOUND, ERROR_LOADING_STOCK_LEVEL, ERROR_PARSING_STOCK_LEVEL,
    ERROR_DOWNLOADING_LEVEL, ERROR_PARSING_DOWNLOADED_LEVEL)

std::string GetText(LevelLoaderResult result);

class LevelLoaderController : public Singleton<LevelLoaderController> {
public:
    // The level comes with SUCCESS alone; the exception is why it failed, where there is one.
    using Callback = std::function<void(
        LevelLoaderResult result, std::shared_ptr<LevelData> levelData, std::exception_ptr)>;

    // Calls back once: before this returns for a level that was downloaded before, else in a later frame.
    void LoadLevel(const std::string& levelId, int32_t levelVersion, Callback callback);

private:
    void LoadStockLevel(const StockLevel& level, int32_t levelVersion, Callback callback);
    void Download(const std::string& levelId, int32_t levelVersion, Callback callback);
};

}
