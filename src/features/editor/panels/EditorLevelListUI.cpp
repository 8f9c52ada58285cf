/*
 * Lists the levels stored on this device as rows and leaves the uploaded ones to a separate view,
 * showing one of the two tabs at a time. Open and OnChangeTab both end in UpdateUI, which derives
 * what is visible from currentTab and refills just the tab that is shown. A row reaches its list
 * through its parents, so it has to sit below the list's object. Opening a level goes through the
 * current editor, which first has to save what is pending there.
 */
#include "src/features/editor/panels/EditorLevelListUI.h"

#include <algorithm>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/shared/level/files/LevelDataSerializer.h"

namespace Brastel {

REGISTER_COMPONENT(EditorLocalLevelItem)
REGISTER_COMPONENT(EditorLevelListUI)

// --- A level on this device -------------------------------------------------------------------------------

void EditorLocalLevelItem::Initialize(const LocalLevelPtr& level) {
    localLevel = level;
    // The suffix gives the local thumbnail a key of its own, since the uploaded row of the same
    // level uses the bare id.
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level->id + "_editor", level->thumbnail));
    nameLabel->SetText(level->name);
    warningGo->SetActive(level->UploadWarning());
    versionLabel->SetText("v" + std::to_string(level->version) + (level->stock ? " - stock" : ""));
    const DateTime now = DateTime::Now();  // by the clock of this device, as the dates are
    creationDateLabel->SetText(LevelDateText("created", level->creationDate, now));
    updateDateLabel->SetText(LevelDateText("updated", level->updateDate, now));
}

void EditorLocalLevelItem::OnClickOpen() {
    auto& list = *object->GetInParents<EditorLevelListUI>();
    // A click that arrives after the list was closed is ignored.
    if (!list.IsOpen()) return;
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    if (!editor.SavePendingLevel()) return;  // it would be lost, and may be this very level
    std::exception_ptr error;
    // Loaded before the list closes, so that a file that can't be read leaves both the list and
    // the edited level as they are.
    const auto levelData = LevelDataSerializer::LoadLocalLevelData(localLevel->id, error);
    if (!levelData) return ErrorHandler::HandleLevelFileError(error);
    // Copied so that nothing after Close() has to read this row.
    const LocalLevelPtr chosen = localLevel;
    list.Close();
    editor.OpenLevel(chosen, levelData);
}

void EditorLocalLevelItem::OnClickDelete() {
    // Runs when the player answers. It holds the level itself and tests self, because the row may
    // be gone by then.
    const auto deleteLevel = [self = Ref(this), level = localLevel] {
        LevelEditorScreen* editor = LevelEditorScreen::FindOpen();
        // A level that is open is deleted through its editor. It is recognised by id, not by
        // pointer.
        const bool isEdited = editor && editor->LocalLevel && editor->LocalLevel->id == level->id;
        isEdited ? editor->DeleteLevel() : LevelUtils::DeleteLevel(*level);
        if (self) self->object->GetInParents<EditorLevelListUI>()->UpdateUI();
    };
    Ask("delete_local_level_confirm", deleteLevel);
}

// --- The list ---------------------------------------------------------------------------------------------

void EditorLevelListUI::OnCreate() { localLevelPool.emplace(*localLevelContainer); }

void EditorLevelListUI::Open(bool isRavuEditor) {
    BaseUI::Open();
    ravuEditor = isRavuEditor;
    // The chosen tab survives reopening until the context changes. The reset has to come before
    // UpdateUI, which reads currentTab.
    if (Context::Instance()->id != lastContextId) {
        lastContextId = Context::Instance()->id;
        ResetState();
    }
    // Compares the context by itself and drops its own pages, so it also has to precede UpdateUI.
    uploadedLevelListView->Initialize();
    UpdateUI();
}

void EditorLevelListUI::OnChangeTab(int index) {
    // The toggles have to stand in the order of the enum, LOCAL first.
    currentTab = EditorLevelListTab(index);
    UpdateUI();
}

void EditorLevelListUI::UpdateUI() {
    const bool isLocal = currentTab == EditorLevelListTab::LOCAL;
    // Without a notification, as OnChangeTab calls this method and would otherwise be called
    // again.
    tabs->ChooseWithoutNotify(int(currentTab));
    localLevelsGo->SetActive(isLocal);
    uploadedLevelsGo->SetActive(!isLocal);
    if (isLocal) return ShowLocalLevels();
    uploadedLevelListView->UpdateUI();
}

void EditorLevelListUI::ShowLocalLevels() {
    std::vector<LocalLevelPtr> levels;
    for (const LocalLevelPtr& level : LocalData::Instance().GetLocalLevelList().localLevels) {
        if (level->ravuLevel == ravuEditor) levels.push_back(level);
    }
    // The newest level comes first; levels with the same creation date keep their stored order.
    std::ranges::stable_sort(levels, std::greater(), [](const auto& level) { return level->creationDate; });
    localLevelPool->Set(levels);
    emptyGo->SetActive(levels.empty());
    // One warning stands for the whole tab. With no rows any_of is false, so it stays hidden.
    localLevelsUploadWarning->SetActive(
        std::ranges::any_of(levels, [](const auto& level) { return level->UploadWarning(); }));
}

}
