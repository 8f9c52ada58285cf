/*
 * Shows the autoruns stored for the level on screen, newest first, and lets the player load,
 * create, copy, paste or delete one. Rows and dialog share two things: the level's
 * LocalAutorunList, and the clipboard kept by the AutorunController of the GameScreen. The rows
 * are built from a sorted snapshot, so whatever alters the list or the clipboard here is followed
 * by UpdateUI, or by Select, which leaves for AutorunUI.
 */
#include "src/features/match/bots/AutorunListUI.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/local/LocalAutorunList.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/features/match/bots/AutorunUI.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(AutorunItem)
REGISTER_COMPONENT(AutorunListUI)

// --- A row ------------------------------------------------------------------------------------------------

void AutorunItem::Initialize(const std::shared_ptr<Autorun>& value) {
    autorun = value;
    nameLabel->SetText(autorun->name);
    dateLabel->SetText(StringUtils::GetAgoString(autorun->date, DateTime::Now()));
}

void AutorunItem::OnClickSelect() { Dialogs::Get<AutorunListUI>().Select(autorun); }

void AutorunItem::OnLongPressTooltip() {
    TooltipController::Instance().Open(
        *object, TooltipSide::RIGHT, true,
        {{.key = "copy", .callback = [this] { Copy(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}});
}

void AutorunItem::Copy() {
    // The clipboard gets an object of its own, so later edits to this autorun don't change what
    // will be pasted. UpdateUI then enables the paste button.
    GameScreen::Instance().autoruns->AutorunClipboard = std::make_shared<Autorun>(*autorun);
    Dialogs::Get<AutorunListUI>().UpdateUI();
}

void AutorunItem::Delete() {
    // Captures the autorun rather than the row, so the one that was asked about is deleted
    // whatever the row shows by then.
    Ask("generic_confirm_cannot_undo", [autorun = autorun] {
        LocalAutorunList& list = LocalData::Instance().GetLocalAutorunList(autorun->levelId);
        std::erase_if(list.autoruns, [&](const auto& other) { return other->id == autorun->id; });
        list.Save();
        Dialogs::Get<AutorunListUI>().UpdateUI();
    });
}

// --- The list ---------------------------------------------------------------------------------------------

void AutorunListUI::Open() {
    BaseUI::Open();
    GetClock().SetTimeScale(0);
    UpdateUI();
}

void AutorunListUI::Close(std::function<void()> callback) {
    // Has to be asked before BaseUI::Close. Closing a dialog that isn't open leaves the clock
    // alone.
    if (IsOpen()) GetClock().SetTimeScale(GameScreen::Instance().game->timeScale);
    BaseUI::Close(std::move(callback));
}

void AutorunListUI::UpdateUI() {
    const GameScreen& screen = GameScreen::Instance();
    const auto& stored = LocalData::Instance().GetLocalAutorunList(screen.LevelData->id).autoruns;
    // Sorts a copy of the pointers, so the stored list keeps its order. Dates 3, 5, 5 are shown as
    // 5, 5, 3, the equal ones in stored order.
    std::vector<std::shared_ptr<Autorun>> autoruns(stored.begin(), stored.end());
    std::ranges::stable_sort(autoruns, std::greater(), [](const auto& autorun) { return autorun->date; });
    autorunPool->Set(autoruns);
    pasteButton->SetInteractable(bool(screen.autoruns->AutorunClipboard));
}

void AutorunListUI::Select(std::shared_ptr<Autorun> autorun) {
    GameScreen::Instance().autoruns->LoadAutorun(std::move(autorun));
    // Close sets the clock going again and AutorunUI::Open stops it. The other way round, the game
    // would run behind the open editor.
    Close();
    Dialogs::Get<AutorunUI>().Open();
}

void AutorunListUI::Add(std::shared_ptr<Autorun> autorun) {
    const LevelData& level = *GameScreen::Instance().LevelData;
    // Delete finds the list through levelId, so it must be set before the autorun is stored.
    autorun->levelId = level.id;
    autorun->levelVersion = level.version;
    LocalAutorunList& list = LocalData::Instance().GetLocalAutorunList(level.id);
    list.autoruns.push_back(std::move(autorun));
    list.Save();
}

void AutorunListUI::OnClickNew() {
    auto autorun = std::make_shared<Autorun>();
    // AutorunUI adds steps from the row of an existing one, so an autorun without steps couldn't
    // be extended there.
    autorun->steps.emplace_back();
    Add(autorun);
    Select(autorun);
}

void AutorunListUI::OnClickLoadFromRun() {
    const LevelData& level = *GameScreen::Instance().LevelData;
    auto load = [this](std::shared_ptr<RunData> run) { LoadFromRun(run); };
    if (Context::Instance()->origin == ContextOrigin::EDITOR) {
        Dialogs::Get<EditorRunBrowserUIBase>().Open(level.id, false, load);
    } else {
        Dialogs::Get<RunBrowserUIBase>().Open(RunBrowserData(level), false, load);
    }
}

void AutorunListUI::LoadFromRun(const std::shared_ptr<RunData>& run) {
    // Without an autorun from the run, the list simply stays open.
    if (auto autorun = GameScreen::Instance().autoruns->CreateAutorunFromRun(*run)) Select(autorun);
}

void AutorunListUI::OnClickPasteAutorun() {
    const auto& clipboard = GameScreen::Instance().autoruns->AutorunClipboard;
    if (!clipboard) return;
    auto copy = std::make_shared<Autorun>(*clipboard);
    // Delete erases by id, so a copy with the old id would vanish together with its original.
    copy->id = Random::Guid();
    copy->name += " (copy)";
    copy->date = DateTime::Now();
    Add(copy);
    UpdateUI();
}

}
