/*
 * Edits the autorun loaded in the AutorunController while the game clock stands still. A row holds
 * a copy of its step together with its index; an edit goes to Edited() at that index and is then
 * saved. Adding, deleting or changing the length of a step also rebuilds the rows, as indexes and
 * frame positions shift. An autorun must be loaded before this opens, since Edited throws without
 * one.
 */
#include "src/features/match/bots/AutorunUI.h"

#include <cmath>

#include "engine/object/Runtime.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/local/LocalAutorunList.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/features/match/bots/AutorunListUI.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(AutorunStepItem)
REGISTER_COMPONENT(AutorunUI)

// --- A step -----------------------------------------------------------------------------------------------

void AutorunStepItem::Initialize(const AutorunStepItemData& value) {
    data = value;
    // Shown on the last row alone: elsewhere, adding before the next row does the same.
    addAfterButton->SetActive(data.index + 1 == int(AutorunUI::Edited().steps.size()));
    framePositionLabel->SetText(std::to_string(data.framePosition));
    // Filling the fields must not notify, or OnChangeFrames and OnChangeJump would save and
    // rebuild while the rows are still being built.
    framesInputField->SetTextWithoutNotify(std::to_string(data.step.frames));
    framesInputField->Get<StyledBox>()->SetStyle("input");
    jumpToggle->SetOnWithoutNotify(data.step.inputState.jump);
}

// Mostly one presses between two pauses, so a new step does the opposite of this one.
void AutorunStepItem::Add(int index) {
    AutorunStep step;
    step.inputState.jump = !data.step.inputState.jump;
    std::vector<AutorunStep>& steps = AutorunUI::Edited().steps;
    // An index equal to the size is allowed and appends the step.
    steps.insert(steps.begin() + index, step);
    AutorunUI::Save();
    Dialogs::Get<AutorunUI>().UpdateUI();
}

void AutorunStepItem::OnClickAddBefore() { Add(data.index); }

void AutorunStepItem::OnClickAddAfter() {
    // Must be asked before Add, which makes the list longer and rebuilds the rows.
    const bool wasLast = data.index + 1 == int(AutorunUI::Edited().steps.size());
    Add(data.index + 1);
    if (wasLast) Dialogs::Get<AutorunUI>().ScrollToLast();
}

void AutorunStepItem::OnClickDelete() {
    std::vector<AutorunStep>& steps = AutorunUI::Edited().steps;
    // One step has to remain, because the buttons that add steps sit on the rows.
    if (steps.size() <= 1) return;
    steps.erase(steps.begin() + data.index);
    AutorunUI::Save();
    Dialogs::Get<AutorunUI>().UpdateUI();
}

void AutorunStepItem::OnChangeFrames(const std::string& value) {
    float frames = 0;
    // The range is tested in the positive and then negated, so that NaN is refused too. The upper
    // bound, 2 to the power of 31, keeps the result within int32_t. 0.6 is refused, 3.7 becomes 4.
    // Refused text stays in the field, marked, and the step keeps its old length.
    if (!StringUtils::TryParse(value, frames) || !(frames >= 1 && frames < 0x1p31f)) {
        return framesInputField->Get<StyledBox>()->SetStyle("wrong input");
    }
    AutorunUI::Edited().steps.at(size_t(data.index)).frames = int32_t(std::nearbyint(frames));
    AutorunUI::Save();
    Dialogs::Get<AutorunUI>().UpdateUI();
}

void AutorunStepItem::OnChangeJump(bool on) {
    // The row's copy is kept in step because Add takes the opposite from it. No position shifts,
    // so the rows needn't be rebuilt.
    data.step.inputState.jump = on;
    AutorunUI::Edited().steps.at(size_t(data.index)).inputState.jump = on;
    AutorunUI::Save();
}

// --- The steps --------------------------------------------------------------------------------------------

Autorun& AutorunUI::Edited() {
    const auto& autorun = GameScreen::Instance().autoruns->Autorun;
    if (!autorun) throw MissingValueError("no autorun is loaded");
    return *autorun;
}

void AutorunUI::Save() {
    LocalData::Instance().GetLocalAutorunList(GameScreen::Instance().LevelData->id).Save();
}

void AutorunUI::Open() {
    BaseUI::Open();
    GetClock().SetTimeScale(0);
    UpdateUI();
    // Reopening the same autorun keeps the scroll position; a different one starts at the top,
    // which is 1, while 0 is the end.
    if (Edited().id == lastAutorunId) return;
    lastAutorunId = Edited().id;
    autorunStepContainer->SetVerticalPosition(1);
}

void AutorunUI::Close(std::function<void()> callback) {
    // Remembered before BaseUI::Close changes it. Without it, closing a dialog that isn't open
    // would restart the game.
    const bool wasOpen = IsOpen();
    BaseUI::Close(std::move(callback));
    if (!wasOpen) return;
    GetClock().SetTimeScale(GameScreen::Instance().game->timeScale);
    GameScreen::Instance().Restart();
}

void AutorunUI::UpdateUI() {
    const Autorun& autorun = Edited();
    nameInputField->SetTextWithoutNotify(autorun.name);
    std::vector<AutorunStepItemData> rows;
    int64_t framePosition = 0;
    // A step begins where the lengths before it add up: steps of 30, 10 and 20 frames begin at 0,
    // 30 and 40.
    for (const AutorunStep& step : autorun.steps) {
        rows.push_back({int(rows.size()), framePosition, step});
        framePosition += step.frames;
    }
    stepPool->Set(rows);
}

void AutorunUI::ScrollToLast() { Run(Scroll()); }

Routine AutorunUI::Scroll() {
    co_await NextFrame();  // the new row has its place then
    autorunStepContainer->SetVerticalPosition(0);
}

void AutorunUI::OnClickUnload() {
    // Unloading comes first, because Close restarts the game. The list opens last, as it stops the
    // clock that Close has set going.
    GameScreen::Instance().autoruns->UnloadAutorun();
    Close();
    Dialogs::Get<AutorunListUI>().Open();
}

void AutorunUI::OnChangeName(const std::string& value) {
    if (value.empty()) {
        ShowToast("name_cannot_be_empty");
        // Puts the old name back without notifying, so this doesn't call itself.
        return nameInputField->SetTextWithoutNotify(Edited().name);
    }
    Edited().name = value;
    Save();
}

}
