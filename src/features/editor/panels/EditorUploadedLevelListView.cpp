#include "src/features/editor/panels/EditorUploadedLevelListView.h"

#include <algorithm>
#include "src/client/backend/ServerTime.h"
#include "src/client/session/WhenAnswered.h"

#include "src/client/backend/calls/LevelService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/panels/EditorLevelListUI.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(EditorUploadedLevelItem)
REGISTER_COMPONENT(EditorUploadedLevelListView)

namespace {

void DeleteLevel(const std::string& levelId) {
    SpinnerController::Instance().Open();
    LevelService::DeleteLevel(levelId, [](LevelServiceResult result) {
        SpinnerController::Instance().Close();
        if (result != LevelServiceResult::SUCCESS) return ShowProblem(result);
        auto& list = Dialogs::Get<EditorLevelListUI>();
        list.ClearUploadedLevels();
        if (list.IsOpen()) list.UpdateUI();
    });
}

}

std::string LevelDateText(const std::string& key, DateTime date) {
    return "<size=75%>" + Localization::Get(key) + "</size><br>" +
           StringUtils::GetAgoString(date, ServerTime::Now());
}

// --- A level ----------------------------------------------------------------------------------------------

void EditorUploadedLevelItem::Initialize(const LevelPtr& newLevel) {
    level = newLevel;
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level->id, level->thumbnail));
    nameLabel->SetText(level->name);
    versionLabel->SetText("v" + std::to_string(level->version));
    creationDateLabel->SetText(LevelDateText("created", level->creationDate));
    updateDateLabel->SetText(LevelDateText("updated", level->updateDate));
}

void EditorUploadedLevelItem::OnClickDownload() {
    const auto& own = LocalData::Instance().GetLocalLevelList().localLevels;
    if (std::ranges::any_of(own, [this](const auto& local) { return local->id == level->id; }))
        return ShowToast("level_already_downloaded");

    LevelUtils::DownloadLevel(*level, true, [](const auto& localLevel, const auto& levelData) {
        if (auto* list = Dialogs::FindOpen<EditorLevelListUI>()) list->Close();
        // One of the other kind is now in the list of the other editor.
        LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
        if (editor && editor->LevelData->ravuLevel == levelData->ravuLevel) {
            editor->OpenLevel(localLevel, levelData);
        }
    });
}

void EditorUploadedLevelItem::OnClickDelete() {
    if (!LevelUtils::CheckUnlocked(*level)) return;
    if (level->deleteLocked) return ShowProblem(LevelServiceResult::LEVEL_DELETE_LOCKED);
    const auto askAgain = [id = level->id] { Ask("delete_level_confirm_2", [id] { DeleteLevel(id); }); };
    Ask("delete_level_confirm", askAgain);
}

void EditorUploadedLevelItem::OnClickSelect() {
    object->GetInParents<LevelPickerUIBase>()->SelectLevel(level->id, level->version);
}

// --- The list ---------------------------------------------------------------------------------------------

void EditorUploadedLevelListView::Initialize() {
    if (Context::Instance()->id == lastContextId) return;
    lastContextId = Context::Instance()->id;
    ClearCache();
}

void EditorUploadedLevelListView::ClearCache() {
    levels.Clear();
    ++clearings;
    isLoading = false;
}

void EditorUploadedLevelListView::UpdateUI() {
    if (!levelPool) levelPool.emplace(*levelContainer);
    if (levels.fetched) return ShowLevels();
    levelPool->Reset();
    emptyGo->SetActive(false);
    if (!isLoading) LoadUploadedLevels();
}

void EditorUploadedLevelListView::LoadUploadedLevels() {
    isLoading = true;
    spinnerGo->SetActive(true);
    LevelService::GetUserLevels(
        [self = Ref(this), asked = clearings](LevelServiceResult result, std::vector<Level> answer) {
            if (!self || self->clearings != asked) return;
            self->isLoading = false;
            self->spinnerGo->SetActive(false);
            if (result != LevelServiceResult::SUCCESS) return ShowProblem(result);

            std::ranges::stable_sort(answer, std::greater(), &Level::creationDate);
            std::vector<LevelPtr> found;
            for (Level& level : answer) found.push_back(std::make_shared<Level>(std::move(level)));
            self->levels.SetValue(std::move(found));
            if (self->object->IsActiveInTree()) self->ShowLevels();
        });
}

void EditorUploadedLevelListView::ShowLevels() {
    spinnerGo->SetActive(false);
    std::vector<LevelPtr> shown = levels.Value();
    std::erase_if(
        shown, [this](const LevelPtr& level) { return ravuLevels && level->ravuLevel != *ravuLevels; });
    levelPool->Set(shown);
    emptyGo->SetActive(shown.empty());
}

}
