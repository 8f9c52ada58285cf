// Any level, run or replay by its id, and looking into the level that is edited.
#include <algorithm>
#include <map>

#include "engine/files/Files.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

namespace {

constexpr std::string_view UNIT_TILE_ID = "f634ab21-3066-494a-adeb-1797488a511f",
                           SPRITE_TILE_ID = "e4961bc6-f7cb-479d-8e61-12c8d474e123";

// The reason, or at least what kind of failure it was.
template <class Result>
void LogFailure(Result result, std::exception_ptr exception) {
    Log::Error(exception ? ExceptionText(exception) : std::string(EnumName(result)));
}

using LevelCallback = std::function<void(std::shared_ptr<LevelData>)>;

// callback is called only with a level that loaded; other outcomes are logged here. The version
// goes to the loader as it is, so callers settle beforehand what 0 means.
void LoadLevelData(const std::string& levelId, int32_t levelVersion, LevelCallback callback) {
    LevelLoaderController::Instance().LoadLevel(
        levelId, levelVersion,
        [callback = std::move(callback)](
            LevelLoaderResult result, std::shared_ptr<LevelData> levelData, std::exception_ptr exception) {
            if (result != LevelLoaderResult::SUCCESS) return LogFailure(result, exception);
            callback(std::move(levelData));
        });
}

// The context takes the version of the loaded level, as levelVersion may be 0 for the latest.
void LoadLevel(const std::string& levelId, int32_t levelVersion) {
    LoadLevelWithCallback(levelId, levelVersion, [levelId](const std::shared_ptr<LevelData>& levelData) {
        Screens::Instance().OpenGame(
            levelData, Context::ForPractice(ContextOrigin::PRACTICE, levelId, levelData->version));
    });
}

// --- Into the list of own levels --------------------------------------------------------------------------

void Edit(const std::shared_ptr<LocalLevel>& localLevel, const std::shared_ptr<LevelData>& levelData) {
    // The last step of each import: EditOwnLevel calls it directly, the others hand it to
    // LevelUtils as a callback. Whether the data has a ravuLevel decides which editor opens.
    if (levelData->ravuLevel) {
        Screens::Instance().OpenRavuEditor(localLevel, levelData);
    } else {
        Screens::Instance().OpenEditor(localLevel, levelData);
    }
}

void EditOwnLevel(const std::shared_ptr<LocalLevel>& localLevel) {
    std::exception_ptr exception;
    const auto levelData = LevelDataSerializer::LoadLocalLevelData(localLevel->id, exception);
    if (!levelData) return Log::Error("level data not found");
    Edit(localLevel, levelData);
}

// level is captured by reference and read when loading is over, so it has to outlive this call.
// ImportLevel passes an entry of the catalogue, not a temporary.
void ImportStockLevel(const StockLevel& level, int32_t levelVersion) {
    LevelLoaderController::Instance().LoadLevel(
        level.id, levelVersion ? levelVersion : level.version,
        [&level](
            LevelLoaderResult result, std::shared_ptr<LevelData> levelData, std::exception_ptr exception) {
            if (result != LevelLoaderResult::SUCCESS)
                return ErrorHandler::HandleLevelLoaderError(result, exception);
            LevelUtils::ImportStockLevel(level, std::move(levelData), Edit);
        });
}

// Asks the nearest source first: own levels, the built-in catalogue, the session's ranked levels,
// then the servers. An own level is opened as it is, with neither a download nor a new version.
// levelVersion counts only for catalogue levels and for those that the servers don't list.
void ImportLevel(const std::string& levelId, int32_t levelVersion, bool increaseVersion) {
    if (const auto* own =
            FindBy(LocalData::Instance().GetLocalLevelList().localLevels, &LocalLevel::id, levelId))
        return EditOwnLevel(*own);
    if (const StockLevel* level = GetCatalogues().levels.Find(levelId))
        return ImportStockLevel(*level, levelVersion);
    if (const RankedLevel* level = Session().TryGetRankedLevel(levelId))
        return LevelUtils::DownloadLevel(*level, increaseVersion, Edit);
    // The answer comes later, so the lambda holds copies of the id and the settings. With an empty
    // list the download is tried with the id and version as typed.
    LevelService::GetSpecificLevels({levelId}, Done([=](const std::vector<Level>& levels) {
                                        if (levels.empty())
                                            return LevelUtils::DownloadLevel(
                                                levelId, levelVersion, increaseVersion, Edit);
                                        LevelUtils::DownloadLevel(levels.front(), increaseVersion, Edit);
                                    }));
}

// Works on the level that is open in an editor, and opens the saved one there afterwards.
void OverwriteLevel(const std::string& levelId, int32_t levelVersion) {
    LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
    if (!editor) return Log::Error("open a level first");
    Files::RequirePlainFileName(levelId);  // else an entry without a level would stay in the list
    Log::Info("save level as id=" + levelId + " version=" + std::to_string(levelVersion));
    // A copy of the entry: that of the old id stays in the list.
    LevelUtils::SaveLevelAsOtherId(
        std::make_shared<LocalLevel>(*editor->LocalLevel), editor->LevelData, levelId, levelVersion,
        [editor = Ref(editor)](
            const std::shared_ptr<LocalLevel>& localLevel, const std::shared_ptr<LevelData>& levelData) {
            // The editor may have been closed while the level was saved; the Ref then tests as
            // false.
            if (editor) editor->OpenLevel(localLevel, levelData);
        });
}

// --- Replays ----------------------------------------------------------------------------------------------

using OpenRun = void (*)(std::shared_ptr<RunData>, std::shared_ptr<LevelData>);

// Three loads in a row: the run's record, its replay file, the data of its level. Each starts in
// the callback of the one before, and a failure is logged and ends the chain, so open gets both
// parts or isn't called.
void LoadRun(const std::string& runId, OpenRun open) {
    RunService::GetRun(
        runId, Done([open](const std::shared_ptr<Run>& run) {
            ReplayLoaderController::Instance().LoadReplay(
                run->levelId, run->levelVersion, run->id,
                [=](ReplayLoaderResult result, const std::string& path, std::exception_ptr exception) {
                    if (result != ReplayLoaderResult::SUCCESS) return LogFailure(result, exception);
                    // In the version that the run names, not the latest, since a replay fits the
                    // level it was recorded in.
                    LoadLevelData(run->levelId, run->levelVersion, [=](std::shared_ptr<LevelData> levelData) {
                        open(std::make_shared<RunData>(*run, path), std::move(levelData));
                    });
                });
        }));
}

// --- The level of tiles that is edited --------------------------------------------------------------------

EditorScreen* FindTileEditor() { return dynamic_cast<EditorScreen*>(LevelEditorScreen::FindOpen()); }

// Groups the tiles with that id by their sprite, color and physicsType and logs the groups,
// largest first. Only the level in the tile editor is looked at; without one nothing happens.
void CountTiles(const std::string& tileId) {
    const EditorScreen* editor = FindTileEditor();
    if (!editor) return;
    struct Category {
        std::string name;
        int count = 0;
    };
    std::vector<Category> categories;
    int total = 0;
    for (const auto& [cell, data] : editor->LevelData->objectTiles) {
        if (data->tileId != tileId) continue;
        ++total;
        std::string name;
        // The order here is the order in the name. A tile with sprite "a", no color and
        // physicsType "b" belongs to "a,b"; one with none of the three to the empty name.
        for (const char* property : {"sprite", "color", "physicsType"}) {
            if (const std::string* value = data->properties.Find(property))
                name += (name.empty() ? "" : ",") + *value;
        }
        // known points into categories and may dangle once emplace_back grows it, so it is looked
        // up anew for each tile.
        Category* known = FindBy(categories, &Category::name, name);
        ++(known ? *known : categories.emplace_back(Category{name})).count;
    }
    // Stable, so that groups of equal size stay in the order in which they were met: counts 2, 5,
    // 2 become 5, 2, 2 with the first 2 still ahead.
    std::ranges::stable_sort(categories, std::greater(), &Category::count);
    std::string text = "total: " + std::to_string(total);
    for (const Category& category : categories)
        text += "\n" + category.name + ": " + std::to_string(category.count);
    Log::Info(text);
}

// Cells are gathered first and edited afterwards, so that EditObject isn't called while the loop
// walks through objectTiles.
void ReplaceUnits() {
    EditorScreen* editor = FindTileEditor();
    if (!editor) return;
    std::vector<Vector2Int> cells;
    int solid = 0;
    for (const auto& [cell, data] : editor->LevelData->objectTiles) {
        if (data->tileId != UNIT_TILE_ID) continue;
        const std::string* physics = data->properties.Find("physicsType");
        // A tile without the property counts as not solid and is replaced.
        if (physics && *physics == "KINEMATIC_SOLID") {
            ++solid;
        } else {
            cells.push_back(cell);
        }
    }
    for (const Vector2Int cell : cells) {
        editor->placing->EditObject(cell).tileId = SPRITE_TILE_ID;
        // Follows the new id, so that the cell is shown as what it has become.
        editor->placing->ShowObject(cell);
    }
    // Once for all cells, so that they are registered as a single change.
    editor->RegisterChange("editor_change_edit_object_properties", true);
    Log::Info(
        "replaced " + std::to_string(cells.size()) + " unit tiles (" + std::to_string(solid) +
        " were solid and could not be replaced)");
}

// With the latest version, and with a given one.
void AddForLevel(
    LogConsole& console, const char* name, const char* description,
    void (*work)(const std::string& levelId, int32_t levelVersion)) {
    // The same name is added twice; the two differ in the number of arguments, and the shorter one
    // passes 0 for the latest version.
    console.Add(name, description, {"levelId"}, [work](const std::string& levelId) { work(levelId, 0); });
    console.Add(name, description, {"levelId", "levelVersion"}, work);
}

}

// A built-in level needs no look-up on the servers; for others they are asked first, for the
// latest version and the level's details. callback isn't called when a step fails, as Done and
// LoadLevelData log that and stop.
void LoadLevelWithCallback(const std::string& levelId, int32_t levelVersion, LevelCallback callback) {
    if (const StockLevel* level = GetCatalogues().levels.Find(levelId)) {
        return LoadLevelData(
            levelId, levelVersion ? levelVersion : level->version,
            [=](const std::shared_ptr<LevelData>& levelData) {
                // Comes before the callback, so that it gets the level with the details from the
                // catalogue.
                levelData->UpdateLevelInfo(*level);
                callback(levelData);
            });
    }
    LevelService::GetSpecificLevels({levelId}, Done([=](const std::vector<Level>& levels) {
                                        // If the latest is 7, a request for 0 loads 7 and one for
                                        // 3 loads 3. An id that the servers don't list is still
                                        // tried, with the version as typed.
                                        const int32_t latest = levels.empty() ? 0 : levels.front().version;
                                        LoadLevelData(
                                            levelId, levelVersion ? levelVersion : latest,
                                            [=](const std::shared_ptr<LevelData>& levelData) {
                                                if (!levels.empty())
                                                    levelData->UpdateLevelInfo(levels.front());
                                                callback(levelData);
                                            });
                                    }));
}

void AddLevelCommands(LogConsole& console) {
    AddForLevel(console, "loadLevel", "Load a level", LoadLevel);
    AddForLevel(console, "importLevel", "Import a level", [](const std::string& levelId, int32_t version) {
        ImportLevel(levelId, version, true);
    });
    AddForLevel(
        console, "importLevelKeepVersion", "Import a level and keep it at the original version",
        [](const std::string& levelId, int32_t version) { ImportLevel(levelId, version, false); });
    console.Add("overwriteLevel", "Overwrite a level", {"levelId", "levelVersion"}, OverwriteLevel);
    console.Add("loadReplay", "Load a replay", {"runId"}, [](const std::string& runId) {
        // Has no captures, as OpenRun is a plain function pointer; validateReplay differs from
        // this only in the screen it opens.
        LoadRun(runId, [](std::shared_ptr<RunData> run, std::shared_ptr<LevelData> level) {
            Screens::Instance().OpenReplay(std::move(run), std::move(level), std::make_shared<Context>());
        });
    });
    console.Add("validateReplay", "Validates a replay", {"runId"}, [](const std::string& runId) {
        LoadRun(runId, [](std::shared_ptr<RunData> run, std::shared_ptr<LevelData> level) {
            Screens::Instance().OpenReplayValidator(
                std::move(run), std::move(level), std::make_shared<Context>());
        });
    });
    console.Add("countTiles", "Count tiles of a certain type and categorize them", {"tileId"}, CountTiles);
    console.Add("replaceUnits", "Replace all units that are not solid by sprites", {}, ReplaceUnits);
}

}
