/*
 * Lists the test runs saved for one level and lets the author choose, watch or delete them. The
 * dialog keeps the level's id and reads the runs afresh from the local data on each update, so a
 * change is made there, saved, and then shown by UpdateUI. Choosing a run, or deleting the level's
 * own one, goes through ChangeLocalRun of the settings dialog, which records it as an edit of the
 * level. The rows compare themselves with the level in the current editor, so the list needs an
 * open editor.
 */
#include "src/features/editor/panels/EditorLocalRunListUI.h"

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/panels/LevelSettingsUI.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(EditorLocalRunItem)
REGISTER_COMPONENT(EditorLocalRunListUI)

void ViewEditorRun(const LocalRun* run) {
    // Null is allowed, since a caller may pass the result of a search that found nothing. A run
    // stored without a replay gets the same message.
    if (!run || run->replayPath.empty()) {
        return ShowAlert("no_replay_file");
    }
    const auto context = std::make_shared<Context>();
    context->origin = ContextOrigin::EDITOR;
    // The run is played on the level as it now stands in the editor, which may differ from the
    // level it was made on.
    Screens::Instance().OpenReplay(
        std::make_shared<RunData>(*run, *Session().User), LevelEditorScreen::Current().LevelData, context);
}

// --- A run ------------------------------------------------------------------------------------------------

void EditorLocalRunItem::Initialize(const LocalRunItemData& data) {
    localRun = data.localRun;
    dateLabel->SetText(StringUtils::GetAgoString(localRun->date, DateTime::Now()));
    timeLabel->SetText(StringUtils::GetTimerString(localRun->time, TimerFormat::SHOW_NON_ZERO, false, true));
    // Read once per update, so the list has to be redrawn when the level's own run changes.
    selectedGo->SetActive(LevelEditorScreen::Current().LocalLevel->authorRunId == localRun->id);
}

void EditorLocalRunItem::OnClickSelect() {
    auto& list = *object->GetInParents<EditorLocalRunListUI>();
    if (!list.IsOpen()) return;
    // Keeps the run alive through Close(), since ChangeLocalRun gets a bare pointer.
    const std::shared_ptr<LocalRun> chosen = localRun;
    list.Close();
    Dialogs::Get<LevelSettingsUI>().ChangeLocalRun(chosen.get());
}

void EditorLocalRunItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "view", .callback = [this] { View(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void EditorLocalRunItem::Delete() {
    auto& list = *object->GetInParents<EditorLocalRunListUI>();
    // Captures the list and the run instead of this row, so the answer doesn't depend on the row.
    Ask("delete_run_confirm", [&list, run = localRun] { list.DeleteRun(*run); });
}

// --- The list ---------------------------------------------------------------------------------------------

void EditorLocalRunListUI::OnCreate() { localRunPool.emplace(*localRunContainer); }

void EditorLocalRunListUI::Open(const std::string& newLevelId) {
    BaseUI::Open();
    // Set before UpdateUI, which looks the runs up by it.
    levelId = newLevelId;
    UpdateUI();
}

void EditorLocalRunListUI::UpdateUI() {
    std::vector<LocalRunItemData> runs;
    // Collected into a vector of their own, so that sorting leaves the stored order alone.
    for (const auto& run : LocalData::Instance().GetEditorRunList(levelId).localRuns) runs.push_back({run});
    runSorter->Sort(runs);
    localRunPool->Set(runs);
    emptyGo->SetActive(runs.empty());
}

void EditorLocalRunListUI::DeleteRun(const LocalRun& run) {
    DeleteReplay(run);
    LocalRunList& list = LocalData::Instance().GetEditorRunList(levelId);
    // Copied because erasing may destroy the run that the parameter refers to.
    const std::string runId = run.id;
    std::erase_if(list.localRuns, [&](const auto& other) { return other->id == runId; });
    list.Save(true);
    // The level must not go on naming a run that no longer exists.
    if (LevelEditorScreen::Current().LocalLevel->authorRunId == runId) {
        Dialogs::Get<LevelSettingsUI>().ChangeLocalRun(nullptr);
    }
    UpdateUI();
}

void EditorLocalRunListUI::OnClickDeleteAll() {
    const auto deleteAll = [this] {
        LocalRunList& list = LocalData::Instance().GetEditorRunList(levelId);
        // Done before the list is cleared, as each run holds the path of its replay.
        for (const auto& run : list.localRuns) DeleteReplay(*run);
        list.localRuns.clear();
        list.Save(true);
        Dialogs::Get<LevelSettingsUI>().ChangeLocalRun(nullptr);
        UpdateUI();
    };
    Ask("delete_all_runs_confirm", deleteAll);
}

}
