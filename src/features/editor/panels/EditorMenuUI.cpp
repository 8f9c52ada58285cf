/*
 * Carries out the menu's commands on the level in the current editor. Most handlers follow one
 * order: leave if the menu is closed, close it, then hand over to the editor or to another dialog,
 * while checks that may refuse come before the closing. Sharing writes a copy of the level to a
 * file, with the author's replay if that is still valid. Importing is a routine that waits for the
 * permission and the file picker, and therefore looks for the open editor again after each long
 * wait.
 */
#include "src/features/editor/panels/EditorMenuUI.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/object/EndWait.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/Desktop.h"
#include "engine/platform/FilePicker.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(EditorMenuUI)

namespace {

// Whether the player may upload levels. Says so when not.
bool CheckLevelUploadBan() {
    // Returns false, so that a caller can show the reason and refuse in one statement.
    const auto refuse = [](const std::string& text) {
        AlertController::Instance().Open(text, {AlertButton::Ok()});
        return false;
    };
    const std::vector<UserPenalty>& penalties = Session().User->penalties;
    // Permanent bans are looked for in a pass of their own, so that one is reported even when a
    // temporary ban stands before it in the list.
    for (const UserPenalty& penalty : penalties) {
        if (penalty.type == PenaltyType::PERMANENT_LEVEL_UPLOAD_BAN)
            return refuse(Localization::Get("penalty_permanent_level_upload_ban_description"));
    }
    for (const UserPenalty& penalty : penalties) {
        // Measured by the server's time, so the clock of the device has no influence. A ban that
        // ends exactly now is already over.
        if (penalty.type != PenaltyType::TEMPORARY_LEVEL_UPLOAD_BAN || penalty.endDate <= ServerTime::Now())
            continue;
        const TimeSpan left = penalty.endDate - ServerTime::Now();
        return refuse(Localization::Get(
            "penalty_temporary_level_upload_ban_description",
            StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION)));
    }
    return true;
}

// --- Share files ------------------------------------------------------------------------------------------

// Empty when the level has no author run, or its replay is gone: the level can be shared all the same.
Bytes ReadAuthorReplay(const LocalLevel& level) {
    if (level.authorRunId.empty()) return {};
    // A replay that can't be read is logged and then treated like a missing one.
    try {
        for (const auto& run : LocalData::Instance().GetEditorRunList(level.id).localRuns) {
            // A run that is listed without a replay path is passed over, and ends in the warning
            // below like a run that isn't listed.
            if (run->id == level.authorRunId && !run->replayPath.empty()) return Files::Read(run->replayPath);
        }
        Log::Warning("the level's author run is not in the list of its runs");
    } catch (...) {
        Log::Error(Log::CurrentException());
    }
    return {};
}

void ShareAsFile(LevelEditorScreen& editor) {
    if (!editor.SavePendingLevel()) return;  // puts the objects in the order of the level's own file
    const LocalLevel& level = *editor.LocalLevel;
    // The level data is copied, so that removing the run below affects the shared file and not the
    // edited level.
    LevelShareData share{
        .localLevel = level.CreateShareable(), .levelData = std::make_shared<LevelData>(*editor.LevelData)};
    if (editor.HasOutdatedRun()) {  // nobody could reach its time
        AuthorRuns::Set(share.localLevel, nullptr);
        // Comes after the run is cleared, so that the copied data takes over the level's
        // properties without it.
        share.levelData->UpdateLevelProperties(share.localLevel);
    } else {
        share.authorReplay = ReadAuthorReplay(level);
    }
    std::exception_ptr error;
    if (!LevelDataSerializer::Save(share, error)) {
        return AlertController::Instance().Open(
            Localization::Get("save_level_error"), error, {AlertButton::Ok()});
    }
    // Save reports no path, so the file is found again by the level's name.
    std::string path = LevelDataSerializer::GetShareFilePath(level.name);
    // With the left control key held, the file is named by id and version instead: level "abc" at
    // version 3 gives "abc-3".
    if (Input::Current().IsHeld(Key::LEFT_CONTROL)) {
        const std::string named =
            LevelDataSerializer::GetShareFilePath(level.id + "-" + std::to_string(level.version));
        Files::Move(path, named);
        path = named;
    }
    Log::Info("sharing " + path);
    Desktop::ShareFile(path);
    ToastController::Instance().Show(Localization::Get("saved_as_file"), path);
}

// --- Import -----------------------------------------------------------------------------------------------

void ShowImported(const std::shared_ptr<LocalLevel>& level, const std::shared_ptr<LevelData>& data) {
    // The editor may have been closed, or be one for the other kind of level, by the time the
    // import ends. The level is then not opened.
    LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
    if (editor && editor->CheckKind(data->ravuLevel)) editor->OpenLevel(level, data);
}

// The menu is closed by then, so another component runs it.
Routine ImportLevel() {
    using enum FilePicker::Permission;
    FilePicker::Permission permission = FilePicker::ReadPermission();
    if (permission == SHOULD_ASK) {
        const Task<FilePicker::Permission> request = FilePicker::RequestReadPermission();
        co_await Ended(request);
        // A request that failed has no result and counts as a refusal.
        permission = request.Result().value_or(DENIED);
    }
    if (permission != GRANTED) {
        AlertController::Instance().Open(
            Localization::Get("file_permission_required"),
            {{.key = "settings", .callback = FilePicker::OpenAppSettings}, AlertButton::Cancel()});
        co_return;
    }
    const std::vector<std::string> types{"application/octet-stream"};
    const Task<std::string> pick = FilePicker::Pick(types);
    co_await Ended(pick);
    pick.LogExceptionIfFaulted();
    if (pick.Error()) ShowAlert("no_file_picker");
    // Reached after a failure as well as after a choice of nothing; an empty path ends the import
    // without a message.
    if (!pick.Result() || pick.Result()->empty()) co_return;
    // An import may replace the level that is open.
    LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
    // The editor is looked up after the waits, during which it may have been closed. Without one
    // there is nothing to save, and the import goes on.
    if (editor && !editor->SavePendingLevel()) co_return;
    Log::Info("import level " + *pick.Result());
    LevelUtils::ImportLevel(*pick.Result(), ShowImported);
}

}

// --- The menu ---------------------------------------------------------------------------------------------

void EditorMenuUI::Open(bool admin) {
    BaseUI::Open();
    // Exactly one of the two layouts is active after this, which OnClickAdmin relies on.
    normalLayoutGo->SetActive(!admin);
    adminLayoutGo->SetActive(admin);
    adminButton->SetActive(Session().User->admin);
}

// The active layout is the only record of which entries are shown, so opening with its opposite
// switches between them.
void EditorMenuUI::OnClickAdmin() { Open(!adminLayoutGo->IsActive()); }

void EditorMenuUI::OnClickLevelSettings() {
    // Ignores a click on a menu that is already closed, so that a quick second click can't start
    // the command twice. The other handlers with this line do it for the same reason.
    if (!IsOpen()) return;
    Close();
    Dialogs::Get<LevelSettingsUIBase>().Open();
}

void EditorMenuUI::OnClickUploadLevel() {
    // The ban is checked before closing, so a refused player still has the menu open.
    if (!IsOpen() || !CheckLevelUploadBan()) return;
    Close();
    LevelEditorScreen::Current().UploadLevel();
}

void EditorMenuUI::OnClickSaveLevelAsNew() {
    if (!IsOpen()) return;
    Close();
    LevelEditorScreen::Current().SaveLevelAsNew();
}

void EditorMenuUI::OnClickShareLevel() {
    if (!IsOpen()) return;
    Close();
    ShareAsFile(LevelEditorScreen::Current());
}

void EditorMenuUI::OnClickShareLink() {
    if (!IsOpen()) return;
    const LocalLevel& level = *LevelEditorScreen::Current().LocalLevel;
    // At version 1 there is no upload to link to, and the menu stays open. At version 4 the link
    // leads to version 3.
    if (level.version == 1) return ShowToast("you_need_to_upload_level");
    Close();
    // The level has the number of its next upload.
    LinkController::Instance().ShareLevel(level.id, level.version - 1);
}

void EditorMenuUI::OnClickImportLevel() {
    if (!IsOpen()) return;
    Close();
    Screens::Instance().Run(ImportLevel());
}

void EditorMenuUI::OnClickNewLevel() {
    if (!IsOpen()) return;
    Close();
    LevelEditorScreen::Current().NewLevel();
}

void EditorMenuUI::OnClickOpenLevel() {
    if (!IsOpen()) return;
    Close();
    // The list shows only levels of the kind that this editor works on.
    Dialogs::Get<EditorLevelListUIBase>().Open(LevelEditorScreen::Current().LevelData->ravuLevel);
}

void EditorMenuUI::OnClickHome() {
    if (IsOpen()) Screens::Instance().OpenMenu();
}

void EditorMenuUI::OnClickAdminCopyRankedJson() {
    RankedLevel level(*LevelEditorScreen::Current().LocalLevel);
    const DateTime::Parts today = ServerTime::Now().GetParts();
    // The first day of the current month by the server's time: on 17 May it is 1 May.
    level.packUpdateDateStr = DateTime::Of(today.year, today.month, 1).ToRoundTripText();
    Clipboard::Set(ToJson(level).ToString(true));
    ShowToast("copied");
}

void EditorMenuUI::OnClickAdminUploadRankedLevel() {
    if (!IsOpen()) return;
    Close();
    LevelEditorScreen::Current().UploadRankedLevel();
}

}
