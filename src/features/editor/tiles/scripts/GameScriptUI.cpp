/*
 * Shows one script and carries out the edits to its name and its actions. The dialog keeps the
 * script's id and looks the script up in the level at each use, since undo may replace or remove
 * the object. An edit gets the script from EditScript, changes it and registers the change;
 * adding, moving and deleting then call UpdateUI, which gives each row its new place. `shown` is
 * the object last displayed, by which Reopen decides whether the rows still fit.
 */
#include "src/features/editor/tiles/scripts/GameScriptUI.h"

#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/MadeUpNames.h"
#include "src/features/editor/StoredNames.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"

namespace Brastel {

REGISTER_COMPONENT(GameScriptUI)

void GameScriptUI::OnCreate() {
    actionPool.emplace(*actionContainer);
    // AddAction turns the index into a kind of action, so one has to be chosen from the start.
    actionTypeDropdown->SetIndexWithoutNotify(0);
}

void GameScriptUI::Open(const std::string& id) {
    scriptId = id;
    BaseUI::Open();
    std::vector<Dropdown::Option> kinds;  // in the language of this moment
    for (const auto& [name, type] : EnumEntries(std::type_identity<GameScriptActionType>())) {
        kinds.push_back({StoredNames::Action(name)});
    }
    actionTypeDropdown->SetOptions(std::move(kinds));
    UpdateUI();
    // 1 is the top of the list, and 0, as in ScrollToLast, is its end.
    actionList->SetVerticalPosition(1);
}

void GameScriptUI::Reopen() {
    BaseUI::Open();
    const auto* script = EditorScreen::Current().LevelData->scripts.Find(scriptId);
    // Compares the objects and not their contents. If it is still the same one, the rows are left
    // alone and stay unfolded as they were.
    if (!script || *script != shown) return UpdateUI();
    UpdateUndoRedoButtons();
}

const GameScript* GameScriptUI::FindScript() const {
    const auto* script = EditorScreen::Current().LevelData->scripts.Find(scriptId);
    return script ? script->get() : nullptr;
}

void GameScriptUI::UpdateUI() {
    const auto* script = EditorScreen::Current().LevelData->scripts.Find(scriptId);
    if (!script) return Close();  // say, its creation was undone
    shown = *script;
    UpdateUndoRedoButtons();
    nameInputField->SetTextWithoutNotify(shown->name);
    // A name such as "Script 3" is still the one given at creation, so the field selects all of it
    // for typing over.
    nameInputField->selectsAll = IsNumbered(shown->name, "Script ");
    std::vector<ScriptActionPlace> places;
    // The size before each push is the index of the action: 0, 1, 2.
    for (const auto& action : shown->actions) places.push_back({scriptId, places.size(), action->type});
    actionPool->Set(places);
    noActionsGo->SetActive(places.empty());
}

void GameScriptUI::UpdateUndoRedoButtons() {
    const EditorScreen& editor = EditorScreen::Current();
    undoButton->SetInteractable(editor.CanUndo());
    redoButton->SetInteractable(editor.CanRedo());
    // What was changed here is shown already.
    if (const auto* script = editor.LevelData->scripts.Find(scriptId)) shown = *script;
}

// --- Actions ----------------------------------------------------------------------------------------------

void GameScriptUI::AddAction(size_t index) {
    EditorScreen& editor = EditorScreen::Current();
    GameScript* script = editor.EditScript(scriptId);
    if (!script) return;
    auto& actions = script->actions;
    // Asked before the insertion, which makes the list longer.
    const bool isLast = index == actions.size();
    // The options were added in the order of EnumEntries, so this cast needs the kinds to be
    // numbered from 0 without gaps in that order.
    auto action = Create(GameScriptActionType(actionTypeDropdown->Index()));
    if (copyTargetToggle->IsOn()) {
        // Goes from the last action to the first, wherever the new one is put: with 3 actions n is
        // 2, 1, 0. It stops at the first target that is a list; a target of another type is passed
        // over.
        for (size_t n = actions.size(); n-- > 0;) {
            const auto target = actions[n]->GetProperty("target");
            if (auto* const* ids = std::get_if<std::vector<int32_t>*>(&target)) {
                action->SetProperty("target", ToText(**ids));
                break;
            }
        }
    }
    // The index may equal the size, which appends; a larger one isn't allowed.
    actions.insert(actions.begin() + std::ptrdiff_t(index), std::move(action));
    editor.RegisterChange("editor_change_add_action", true);
    UpdateUI();
    if (isLast) Run(ScrollToLast());
}

Routine GameScriptUI::ScrollToLast() {
    // UpdateUI has only just set the rows, so the scroll to the end waits a frame for the new one
    // to count.
    co_await NextFrame();
    actionList->SetVerticalPosition(0);
}

void GameScriptUI::OnClickAddAction() {
    if (const GameScript* script = FindScript()) AddAction(script->actions.size());
}

void GameScriptUI::MoveAction(size_t index, size_t newIndex) {
    const GameScript* current = FindScript();
    // Checked before EditScript is called, so a move past either end changes and registers
    // nothing.
    if (!current || index >= current->actions.size() || newIndex >= current->actions.size()) return;
    EditorScreen& editor = EditorScreen::Current();
    auto& actions = editor.EditScript(scriptId)->actions;
    // This moves an action by one step, as the rows ask for neighbours. For A, B, C, going from 0
    // to 2 would give C, B, A and not B, C, A.
    std::swap(actions[index], actions[newIndex]);
    editor.RegisterChange("editor_change_edit_action", true);
    UpdateUI();
}

void GameScriptUI::DeleteAction(size_t index) {
    const GameScript* current = FindScript();
    if (!current || index >= current->actions.size()) return;
    EditorScreen& editor = EditorScreen::Current();
    auto& actions = editor.EditScript(scriptId)->actions;
    // The actions behind it move up by one, so the old places of their rows are wrong until
    // UpdateUI.
    actions.erase(actions.begin() + std::ptrdiff_t(index));
    editor.RegisterChange("editor_change_delete_action", true);
    UpdateUI();
}

// --- The rest ---------------------------------------------------------------------------------------------

void GameScriptUI::OnChangeName(const std::string& text) {
    EditorScreen& editor = EditorScreen::Current();
    // An empty name is not stored: the field gets the old one back, and no change is registered.
    if (text.empty()) {
        ShowToast("name_cannot_be_empty");
        if (const GameScript* script = FindScript()) nameInputField->SetTextWithoutNotify(script->name);
        return;
    }
    GameScript* script = editor.EditScript(scriptId);
    if (!script) return;
    script->name = text;
    nameInputField->selectsAll = false;
    // No UpdateUI here, as the field already shows the name and a refill would fold the rows.
    editor.RegisterChange("editor_change_edit_script", true);
}

void GameScriptUI::OnClickUndo() { EditorScreen::Current().Undo(); }
void GameScriptUI::OnClickRedo() { EditorScreen::Current().Redo(); }

void GameScriptUI::OnClickScriptList() {
    Close();
    // Opened without a callback, so choosing a script there opens it in this dialog.
    Dialogs::Get<GameScriptListUI>().Open();
}

}
