/*
 * Shows the player's uploaded levels page by page and handles downloading, deleting and choosing
 * one. UpdateUI creates the source of pages when there is none, and that source asks the server
 * for what follows the last level known. Clearing the cache just drops the source, so the next
 * UpdateUI starts again at the first page. Server answers arrive later, so their callbacks hold no
 * row and look up the dialogs and the editor at that moment.
 */
#include "src/features/editor/panels/EditorUploadedLevelListView.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/panels/EditorLevelListUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(EditorUploadedLevelItem)
REGISTER_COMPONENT(EditorUploadedLevelListView)

namespace {

void DeleteLevel(const std::string& levelId) {
    SpinnerController::Instance().Open();
    LevelService::DeleteLevel(levelId, [](LevelServiceResult result) {
        // Closed before the result is looked at, so that success and failure both release the
        // screen.
        SpinnerController::Instance().Close();
        if (result != LevelServiceResult::SUCCESS) return ShowProblem(result);
        // Asks for the dialog even if it was closed meanwhile, since its cached pages would
        // otherwise still contain the deleted level at the next opening.
        auto& list = Dialogs::Get<EditorLevelListUI>();
        list.ClearUploadedLevels();
        if (list.IsOpen()) list.UpdateUI();
    });
}

}

// The current time is passed in because the callers differ: local levels go by the clock of the
// device, uploaded ones by that of the server.
std::string LevelDateText(const std::string& key, DateTime date, DateTime now) {
    return "<size=75%>" + Localization::Get(key) + "</size><br>" + StringUtils::GetAgoString(date, now);
}

// --- A level ----------------------------------------------------------------------------------------------

void EditorUploadedLevelItem::Initialize(const LevelPtr& newLevel) {
    level = newLevel;
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level->id, level->thumbnail));
    nameLabel->SetText(level->name);
    versionLabel->SetText("v" + std::to_string(level->version));
    creationDateLabel->SetText(LevelDateText("created", level->creationDate, ServerTime::Now()));
    updateDateLabel->SetText(LevelDateText("updated", level->updateDate, ServerTime::Now()));
}

void EditorUploadedLevelItem::OnClickDownload() {
    const auto& own = LocalData::Instance().GetLocalLevelList().localLevels;
    // A level on the device with the same id rules out the download, so its local state is not
    // replaced.
    if (FindBy(own, &LocalLevel::id, level->id)) {
        const LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
        // When the editor turns down this kind of level, the toast is left out.
        if (!editor || editor->CheckKind(level->ravuLevel)) ShowToast("level_already_downloaded");
        return;
    }
    // Runs when the download has arrived. It captures nothing, because this row, the list and the
    // editor may all be gone by then.
    LevelUtils::DownloadLevel(*level, true, [](const auto& localLevel, const auto& levelData) {
        if (auto* list = Dialogs::FindOpen<EditorLevelListUI>()) list->Close();
        LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
        if (editor && editor->CheckKind(levelData->ravuLevel)) editor->OpenLevel(localLevel, levelData);
    });
}

void EditorUploadedLevelItem::OnClickDelete() {
    // Both locks are checked before the first question, so that nobody confirms a deletion that is
    // refused anyway.
    if (!LevelUtils::CheckUnlocked(*level)) return;
    if (level->deleteLocked) return ShowProblem(LevelServiceResult::LEVEL_DELETE_LOCKED);
    // The second question comes only after a yes to the first, and only a yes to both deletes. The
    // id is copied, so the row need not outlive the questions.
    const auto askAgain = [id = level->id] { Ask("delete_level_confirm_2", [id] { DeleteLevel(id); }); };
    Ask("delete_level_confirm", askAgain);
}

void EditorUploadedLevelItem::OnClickSelect() {
    // Works only inside a level picker, which is found through the parents.
    object->GetInParents<LevelPickerUIBase>()->SelectLevel(level->id, level->version);
}

// --- The list ---------------------------------------------------------------------------------------------

void EditorUploadedLevelListView::Initialize() {
    // In the same context the pages fetched so far are kept when the dialog reopens.
    if (Context::Instance()->id == lastContextId) return;
    lastContextId = Context::Instance()->id;
    ClearCache();
}

void EditorUploadedLevelListView::UpdateUI() {
    if (!levels) {
        levels = std::make_shared<Pages<LevelPtr>>([](const std::vector<LevelPtr>& known, auto answer) {
            // Stays empty for the first page; later it tells the server where the next page
            // begins.
            std::optional<Level> last;
            if (!known.empty()) {
                // A copy, because the known levels are constant and still need their thumbnails
                // for display.
                last = *known.back();
                last->thumbnail.clear();  // only its place is asked for
            }
            LevelService::GetUserLevels(last, [answer](LevelServiceResult result, std::vector<Level> page) {
                std::vector<LevelPtr> rows;
                for (Level& level : page) rows.push_back(std::make_shared<Level>(std::move(level)));
                // A page that isn't full is the last one. If a page held 20, then 45 levels would
                // come as 20, 20 and 5, while 40 would need a third, empty page to end the list.
                // Moving the levels out above leaves the size of the page unchanged.
                answer(result, std::move(rows), page.size() < size_t(Constants::LEVEL_BROWSER_ENTRY_COUNT));
            });
        });
    }
    // Made at the first update and then kept; afterwards just the pages it shows are exchanged.
    if (!list) list.emplace(*levelList);
    list->Show(levels);
}

}
