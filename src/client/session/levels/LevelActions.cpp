/*
 * Carries out what a player picks for a level: playing it, opening it in an editor or deleting its
 * cached files. Playing loads the level and then opens the game. Editing looks for the player's
 * own copy first, except with stock levels, and gets the level from elsewhere when there is none;
 * the ways that succeed meet in ShowEditor. Loading answers through callbacks, so a state that was
 * checked at the start may have changed by then.
 */
#include "src/client/session/levels/LevelActions.h"

#include <algorithm>

#include "engine/files/Files.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/StockLevels.h"

namespace Brastel::LevelActions {

void Play(
    const std::string& levelId, int32_t levelVersion, std::shared_ptr<Context> context,
    std::function<void(LevelData&)> complete) {
    if (LinkController::IsInOnlineGame()) {
        return ShowAlert("you_cant_do_this_in_online_game");
    }
    LevelLoaderController::Instance().LoadLevel(
        levelId, levelVersion,
        [context = std::move(context), complete = std::move(complete)](
            LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
            if (LinkController::IsOnlineGameNear()) return;  // it has begun meanwhile, and goes on
            if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception);
            // Has to come before OpenGame, which takes the level over: afterwards the pointer is
            // empty.
            complete(*level);
            Screens::Instance().OpenGame(std::move(level), context);
        });
}

// --- Editors ----------------------------------------------------------------------------------------------

namespace {

void ShowEditor(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData) {
    // The local record decides on the editor, not the level's data.
    if (localLevel->ravuLevel) {
        Screens::Instance().OpenRavuEditor(std::move(localLevel), std::move(levelData));
    } else {
        Screens::Instance().OpenEditor(std::move(localLevel), std::move(levelData));
    }
}

// False when the player has no copy of that level.
bool OpenOwnCopy(const std::string& levelId) {
    const RecordList<LocalLevel>& ownLevels = LocalData::Instance().GetLocalLevelList().localLevels;
    const auto own = std::ranges::find(ownLevels, levelId, [](const auto& level) { return level->id; });
    if (own == ownLevels.end()) return false;
    std::exception_ptr error;
    if (auto levelData = LevelDataSerializer::LoadLocalLevelData(levelId, error)) {
        ShowEditor(*own, std::move(levelData));
    } else {
        ErrorHandler::HandleLevelFileError(error);
    }
    // True even when the file couldn't be read: there is a copy, and the player has been told of
    // the error. False would send the callers off to download the level as if they had found none.
    return true;
}

// `choose` may turn the level of today into the version that is wanted.
void OpenInEditor(const std::string& levelId, std::function<void(Level&)> choose) {
    if (OpenOwnCopy(levelId)) return;
    LevelService::GetSpecificLevels(
        {levelId}, WhenAnswered(nullptr, [choose = std::move(choose)](std::vector<Level> levels) {
            // The answer may hold no level at all, and front() would then be undefined.
            if (levels.empty()) {
                return ShowProblem(LevelServiceResult::LEVEL_NOT_FOUND);
            }
            // Must run before the download, which goes by this record. It is empty when only an id
            // was given, and the level is then taken as the service returned it.
            if (choose) choose(levels.front());
            LevelUtils::DownloadLevel(levels.front(), true, ShowEditor);
        }));
}

}

void OpenInEditor(const std::string& levelId) { OpenInEditor(levelId, nullptr); }
void OpenInEditor(const LevelSubmission& submission) {
    // The submission is captured by value, because the answer comes when the caller's reference
    // may be gone.
    OpenInEditor(
        submission.levelId, [submission](Level& level) { level.UpdateFromLevelSubmission(submission); });
}
void OpenInEditor(const DailyLevelSubmission& submission) {
    OpenInEditor(
        submission.levelId, [submission](Level& level) { level.UpdateFromDailyLevelSubmission(submission); });
}
// The record itself is enough for the download, so the service isn't asked for the level in
// between.
void OpenInEditor(const RankedLevel& level) {
    if (!OpenOwnCopy(level.id)) LevelUtils::DownloadLevel(level, true, ShowEditor);
}
// Loads the level in the version that the record names, and hands it to the import together with
// ShowEditor. The record is copied into the callback, which may outlive the reference.
void OpenInEditor(const StockLevel& stockLevel) {
    LevelLoaderController::Instance().LoadLevel(
        stockLevel.id, stockLevel.version,
        [stockLevel](
            LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
            if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception);
            LevelUtils::ImportStockLevel(stockLevel, std::move(level), ShowEditor);
        });
}

// --- The cache --------------------------------------------------------------------------------------------

void AddClearFromCache(
    TooltipBuilder::Options& options, const std::vector<std::function<std::string()>>& paths) {
    std::vector<std::string> files;
    // The paths come as functions so that one which throws is skipped on its own. Of three paths,
    // with one invalid id and one file missing, the third is still offered.
    for (const auto& getPath : paths) {
        try {
            if (std::string path = getPath(); Files::Exists(path)) files.push_back(std::move(path));
        } catch (const ArgumentError&) {
        }
    }
    if (files.empty()) return;
    // The list is captured by value, as the tap comes after this function has returned. What gets
    // deleted is what existed when the menu was built.
    options.push_back({.key = "clear_from_cache", .callback = [files] {
                           for (const std::string& file : files) Files::Delete(file);
                           ShowToast("done");
                       }});
}

}
