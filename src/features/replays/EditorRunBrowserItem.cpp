/*
 * Shows one recorded run in the browser's list and passes clicks on to the browser. The item holds
 * no selection of its own: UpdateUI asks the browser for the base run and the selected ones, so it
 * must run again whenever either changes.
 */
#include "src/features/replays/EditorRunBrowserItem.h"

#include "src/client/ui/popups/AlertController.h"
#include "src/features/replays/EditorRunBrowserUI.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(EditorRunBrowserItem)

void EditorRunBrowserItem::Initialize(const LocalRunItemData& item) {
    data = item;
    UpdateUI();
}

void EditorRunBrowserItem::UpdateUI() {
    // The item has to sit below an EditorRunBrowserUI, as the result is used without a check.
    const auto& browser = *object->GetInParents<EditorRunBrowserUI>();
    const LocalRun& run = *data.localRun;
    const bool isBase = browser.BaseRun && browser.BaseRun->id == run.id;
    baseGo->SetActive(isBase);
    // The base run is marked as such and never as selected, even if its id is in the selection.
    selectedGo->SetActive(!isBase && browser.IsSelected(run.id));
    dateLabel->SetText(StringUtils::GetAgoString(run.date, DateTime::Now()));
    timeLabel->SetText(StringUtils::GetTimerString(run.time, TimerFormat::SHOW_NON_ZERO, false, true));
    timeDifferenceLabel->GetObject().SetActive(browser.BaseRun && !isBase);
    if (browser.BaseRun) timeDifferenceLabel->Initialize(run.time, browser.BaseRun->time);
    unfinishedGo->SetActive(data.unfinished);
}

void EditorRunBrowserItem::OnClickSelect() {
    auto& browser = *object->GetInParents<EditorRunBrowserUI>();
    if (!browser.IsOpen()) return;
    // Without a replay file there is nothing to play, so the player is told and the browser stays
    // open.
    if (data.localRun->replayPath.empty()) {
        ShowAlert("no_replay_file");
        return;
    }
    browser.Select(*data.localRun);
}

}
