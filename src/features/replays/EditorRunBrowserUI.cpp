/*
 * Lists the recorded runs of a level and returns the chosen ones through a callback. BaseRun
 * decides the mode: when it is null, a click closes the browser and returns that run; otherwise
 * clicks add to or remove from selectedRuns until the choice is confirmed. Both ways of opening
 * set this state before Show, because the items read it while the list is filled. The selection is
 * kept by run id, so the items merely reflect it.
 */
#include "src/features/replays/EditorRunBrowserUI.h"

#include <algorithm>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(EditorRunBrowserUI)

namespace {

std::shared_ptr<RunData> MakeRunData(const LocalRun& run) {
    // The runs of this list are the player's own, so the current user is attached to them.
    return std::make_shared<RunData>(run, *Session().User);
}

}

void EditorRunBrowserUI::OnCreate() { localRunPool.emplace(*localRunContainer); }

void EditorRunBrowserUI::Open(
    const std::string& level, bool practiceGhost, std::function<void(std::shared_ptr<RunData>)> callback) {
    BaseRun = nullptr;
    // Drops what an earlier comparison left behind, else its runs would appear as selected here.
    selectedRuns.clear();
    singleCallback = std::move(callback);
    practiceGhostContainerGo->SetActive(practiceGhost);
    Show(level);
}

void EditorRunBrowserUI::Open(
    const std::string& level, Runs selected, std::shared_ptr<RunData> baseRun,
    std::function<void(const Runs&)> callback) {
    // The caller has to give a base run: a null one would put the browser into the mode for a
    // single run, which uses the other callback.
    BaseRun = std::move(baseRun);
    selectedRuns = std::move(selected);
    multipleCallback = std::move(callback);
    practiceGhostContainerGo->SetActive(false);
    Show(level);
}

void EditorRunBrowserUI::Show(const std::string& level) {
    // Must be set before UpdateUI, which fetches the runs by this id.
    levelId = level;
    BaseUI::Open();
    multipleContainerGo->SetActive(bool(BaseRun));
    UpdateUI();
}

// --- The list ---------------------------------------------------------------------------------------------

void EditorRunBrowserUI::UpdateUI() {
    const LocalRunList& runs = LocalData::Instance().GetEditorRunList(levelId);
    std::vector<LocalRunItemData> items;
    for (const auto& run : runs.localRuns) items.push_back({run});
    for (const auto& run : runs.unfinishedLocalRuns) items.push_back({run, true});
    // Finished and unfinished runs are in one vector by now, so the sorter orders them together.
    runSorter->Sort(items);
    localRunPool->Set(items);
}

void EditorRunBrowserUI::UpdateLocalRunItems(const std::string& runId) {
    for (const Ref<Item>& item : localRunPool->GetActiveItems()) {
        if (item->GetRun().id == runId) item->UpdateUI();
    }
}

// --- The choice -------------------------------------------------------------------------------------------

bool EditorRunBrowserUI::IsSelected(const std::string& runId) const {
    return std::ranges::any_of(selectedRuns, [&](const auto& run) { return run->id == runId; });
}

bool EditorRunBrowserUI::CanSelect(const LocalRun& localRun) const {
    // Reads BaseRun without a check, so it may be called only while several runs are being chosen.
    // Runs without a replay and the base run itself cannot be chosen.
    return !localRun.replayPath.empty() && localRun.id != BaseRun->id;
}

void EditorRunBrowserUI::Deselect(const std::string& runId) {
    std::erase_if(selectedRuns, [&](const auto& run) { return run->id == runId; });
}

void EditorRunBrowserUI::Select(const LocalRun& localRun) {
    if (!BaseRun) {
        // Closed before the callback runs, so that a dialog opened by the callback comes after
        // this one has gone.
        Close();
        return singleCallback(MakeRunData(localRun));
    }
    if (!CanSelect(localRun)) return;
    if (IsSelected(localRun.id)) {
        Deselect(localRun.id);
    } else {
        selectedRuns.push_back(MakeRunData(localRun));
    }
    UpdateLocalRunItems(localRun.id);
}

bool EditorRunBrowserUI::AreAllRunsSelected() const {
    return BaseRun && std::ranges::all_of(localRunPool->GetActiveItems(), [this](const Ref<Item>& item) {
               // Runs that cannot be chosen do not count against the result: with the base run,
               // one run without a replay and two selected ones, this is true. An empty list gives
               // true too.
               return !CanSelect(item->GetRun()) || IsSelected(item->GetRun().id);
           });
}

void EditorRunBrowserUI::OnClickSelectAll() {
    if (!IsOpen() || !BaseRun) return;
    // Asked once before the loop, since the answer changes as soon as the first run is added or
    // removed.
    const bool deselects = AreAllRunsSelected();
    for (const Ref<Item>& item : localRunPool->GetActiveItems()) {
        const LocalRun& run = item->GetRun();
        if (deselects) {
            if (run.id != BaseRun->id) Deselect(run.id);
        } else if (CanSelect(run) && !IsSelected(run.id)) {
            // The check for IsSelected above keeps a run from being added twice, which would also
            // return it twice.
            selectedRuns.push_back(MakeRunData(run));
        }
        item->UpdateUI();
    }
}

void EditorRunBrowserUI::OnClickSelect() {
    if (!IsOpen()) return;
    Close();
    multipleCallback(selectedRuns);
}

void EditorRunBrowserUI::OnClickDisablePracticeGhost() {
    if (!IsOpen()) return;
    Close();
    // Null tells the caller that the player wants no ghost.
    singleCallback(nullptr);
}

}
