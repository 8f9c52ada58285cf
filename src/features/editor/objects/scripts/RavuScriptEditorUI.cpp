/*
 * Runs the script editor dialog: either the list of all scripts and shared variables, or one
 * script with its start, variables and actions. Script decides which: null shows the list.
 * UpdateUI is the center of it; it looks the script up again by id, then fills only the tab that
 * is shown. Most changes go through ScriptEdits with the script's id, so each is a step of the
 * history, while selection flags and the current tabs are set directly and followed by a refresh.
 * The rows of actions call back here to add and paste at an ActionPlace.
 */
#include "src/features/editor/objects/scripts/RavuScriptEditorUI.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "engine/data/Text.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/MadeUpNames.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/scripts/RavuVariableUI.h"
#include "src/features/editor/objects/scripts/ScriptChoices.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/shared/game/scripts/SaturatedInt.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RavuScriptEditorUI)

namespace {

constexpr float COUNT_DRAG_SPEED = 0.1f;  // for each pixel

// The records of a table by their names.
template <class Map>
auto ByName(const Map& records) {
    // The list has its own copies of the map's values, so sorting leaves the map alone. The sort
    // is stable: records of equal name stay in the order of the map.
    std::vector<std::remove_cvref_t<decltype(records.begin()->value)>> list;
    for (const auto& [id, record] : records) list.push_back(record);
    std::ranges::stable_sort(
        list, IsBefore, [](const auto& record) { return std::string_view(record->name); });
    return list;
}

// Selected actions at any depth, in their order. A selected block brings what is in it.
void CollectSelected(const RavuScriptActionList& list, RecordList<RavuScriptAction>& found) {
    for (const auto& action : list) {
        if (action->selected) {
            found.push_back(action->Copy());
            found.back()->SetSelectedRecursive(false);
            // Copy has already brought the content of the block. Going on into it would add its
            // selected children a second time, next to the block.
            continue;
        }
        if (const auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
            CollectSelected(block->actions, found);
        // Not an else of the check above, so that an action which is both kinds has both lists
        // searched, the main one first.
        if (const auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
            CollectSelected(block->elseActions, found);
    }
}

// Erasing comes first, so a selected block goes with all that is in it and only the blocks that
// stay are searched further.
void EraseSelected(RavuScriptActionList& list) {
    std::erase_if(list, [](const auto& action) { return action->selected; });
    for (const auto& action : list) {
        if (auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
            EraseSelected(block->actions);
        if (auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
            EraseSelected(block->elseActions);
    }
}

// Sets the flag on every action at every depth, not just on blocks, whatever it was before.
void Collapse(const RavuScriptActionList& list, bool collapsed) {
    for (const auto& action : list) {
        action->collapsed = collapsed;
        if (const auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
            Collapse(block->actions, collapsed);
        if (const auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
            Collapse(block->elseActions, collapsed);
    }
}

// A new action mostly concerns the same objects as the one before it.
void TakeOverTargets(RavuScriptAction& action, const RavuScriptActionList& list, size_t index) {
    constexpr std::string_view TARGETS = "targetObjects";
    // Looks backwards for the nearest earlier action that has targets. For index 3 it tries 2, 1
    // and 0; for index 0 it ends before reading anything.
    while (index-- > 0) {
        // The new action gets a RavuValue of its own, so the two actions do not share one object.
        if (const RavuValuePtr targets = list[index]->GetProperty(TARGETS))
            return action.SetProperty(TARGETS, std::make_shared<RavuValue>(*targets));
    }
}

// Counts from one: with four records the next is number 5. Scripts and functions are counted
// together, so two scripts and one function are followed by "Function 4".
std::string Numbered(const std::string& name, size_t count) { return name + " " + std::to_string(count + 1); }

}

void RavuScriptEditorUI::OnCreate() {
    listScriptPool.emplace(*listScriptContainer);
    listVariablePool.emplace(*listVariableContainer);
    activationPool.emplace(*activationContainer);
    parameterPool.emplace(*parameterContainer);
    scriptVariablePool.emplace(*scriptVariableContainer);

    // Typing and the end of a drag both store the count through this one function.
    const auto setCount = [this](float count) {
        if (!Script) return;  // it was left or undone with a finger still on its number
        ScriptEdits::Edit(Script->id, "editor_change_edit_script", [&](RavuScript& script) {
            script.maxActivationCount = SaturatedInt(count);
        });
    };
    activationCountInput->onType.Add(this, setCount);
    // Script is read without a check here, so a drag can start only while a script is shown.
    activationCountInput->onDragStart.Add(
        this, [this] { dragStart = draggedCount = float(Script->maxActivationCount); });
    // Stored when it is let go.
    activationCountInput->onDrag.Add(this, [this](float way) {
        // The way is measured from the start of the drag, not from the last call: from 10, a way
        // of 25 pixels gives 10 + 25 * 0.1 = 12.5. The fraction is kept here, and only the shown
        // number is made whole.
        draggedCount = dragStart + way * COUNT_DRAG_SPEED;
        activationCountInput->Show(SaturatedInt(draggedCount));
    });
    // The level is changed once, at the end, so a whole drag is one step of the history.
    activationCountInput->onDragEnd.Add(this, [this, setCount] { setCount(draggedCount); });
}

// Script is not cleared, so the dialog opens again on the script that was shown last, if it still
// exists.
void RavuScriptEditorUI::Open() {
    RavuScriptEditorUIBase::Open();
    UpdateUI();
}

void RavuScriptEditorUI::UpdateUndoRedoButtons() {
    undoButton->SetInteractable(ObjectEditor().CanUndo());
    redoButton->SetInteractable(ObjectEditor().CanRedo());
}
void RavuScriptEditorUI::OnClickUndo() { ObjectEditor().Undo(); }
void RavuScriptEditorUI::OnClickRedo() { ObjectEditor().Redo(); }

void RavuScriptEditorUI::UpdateUI() {
    // Undo puts another object in its place, or takes it away.
    if (Script) Script = ScriptEdits::Find(Script->id);
    // If the script was not found again, Script is null by now and the same pass goes over to the
    // list.
    scriptsButton->SetActive(bool(Script));
    listGo->SetActive(!Script);
    scriptGo->SetActive(bool(Script));
    UpdateUndoRedoButtons();
    if (Script) return ShowScript();
    ShowList();
}

// --- The list of all scripts ------------------------------------------------------------------------------

void RavuScriptEditorUI::ShowList() {
    const LevelData& level = *ObjectEditor().LevelData;
    const bool hasScripts = currentListTab == ScriptEditorListTab::SCRIPTS;
    titleLabel->SetText(Localization::Get("scripts"));
    listTabs->ChooseWithoutNotify(int(currentListTab));
    listScriptsGo->SetActive(hasScripts);
    listVariablesGo->SetActive(!hasScripts);
    noScriptsGo->SetActive(level.ravuScripts.IsEmpty());
    noVariablesGo->SetActive(level.variables.IsEmpty());
    actionToolsGo->SetActive(false);
    pasteScriptButton->SetInteractable(bool(ObjectEditor().clipboard->ScriptClipboard));
    // Only the tab that is shown gets its rows; changing the tab calls UpdateUI, which fills the
    // other.
    if (hasScripts) return listScriptPool->Set(ByName(level.ravuScripts));
    std::vector<RavuVariableItemData> variables;
    // The null in place of a script marks a variable of the level; ShowScript passes the script
    // for its own variables.
    for (const auto& variable : ByName(level.variables)) variables.push_back({variable, nullptr});
    listVariablePool->Set(variables);
}

void RavuScriptEditorUI::OnClickScriptList() {
    Script = nullptr;
    UpdateUI();
}

void RavuScriptEditorUI::OnChangeListTab(int index) {
    // The index of the tab is the value of the enum, so the tabs must stand in the order of
    // ScriptEditorListTab.
    currentListTab = ScriptEditorListTab(index);
    UpdateUI();
}

void RavuScriptEditorUI::Create(const std::string& name, bool function) {
    const auto script = std::make_shared<RavuScript>();
    script->name = Numbered(name, ObjectEditor().LevelData->ravuScripts.Count());
    script->function = function;
    // Must come before Select: that ends in UpdateUI, which looks the script up by id and would
    // fall back to the list if it were not found.
    ScriptEdits::Create(script, "editor_change_create_script");
    Select(script, ScriptEditorScriptTab::START);
}
void RavuScriptEditorUI::OnClickNewScript() { Create("Script", false); }
void RavuScriptEditorUI::OnClickNewFunction() { Create("Function", true); }

void RavuScriptEditorUI::OnClickPasteScript() {
    const auto& copied = ObjectEditor().clipboard->ScriptClipboard;
    if (!copied) return;
    // The copy is first fitted to the present level, then duplicated and added. Unlike a new
    // script it is not opened.
    const RavuScript script = copied.For(*ObjectEditor().LevelData);
    ScriptEdits::Create(ScriptEdits::Duplicate(script), "editor_change_paste_script");
}

void RavuScriptEditorUI::OnClickNewVariable() {
    RavuVariable variable;
    // Numbers follow the list the variable will belong to: a script with two variables suggests
    // "Variable 3", however many the level has. Nothing is added yet; the variable is only handed
    // to its dialog.
    variable.name =
        Numbered("Variable", Script ? Script->variables.size() : ObjectEditor().LevelData->variables.Count());
    Dialogs::Get<RavuVariableUI>().Open(variable, Script.get(), false);
}

// --- One script -------------------------------------------------------------------------------------------

void RavuScriptEditorUI::Select(std::shared_ptr<RavuScript> script, ScriptEditorScriptTab tab) {
    Script = std::move(script);
    currentScriptTab = tab;
    Script->SetAllActionsSelected(false);
    UpdateUI();
}

void RavuScriptEditorUI::OnChangeScriptTab(int index) {
    currentScriptTab = ScriptEditorScriptTab(index);
    UpdateUI();
}

void RavuScriptEditorUI::ShowScript() {
    using enum ScriptEditorScriptTab;
    titleLabel->SetText(EscapeTags(Script->name));
    // One tab serves both kinds: a function is called with parameters, another script is started
    // by triggers.
    startTabLabel->SetText(Localization::Get(Script->function ? "parameters" : "triggers"));
    scriptTabs->ChooseWithoutNotify(int(currentScriptTab));
    startGo->SetActive(currentScriptTab == START);
    scriptVariablesGo->SetActive(currentScriptTab == VARIABLES);
    actionsGo->SetActive(currentScriptTab == ACTIONS);
    actionToolsGo->SetActive(currentScriptTab == ACTIONS);
    if (currentScriptTab == START) ShowStart();
    if (currentScriptTab == VARIABLES) {
        std::vector<RavuVariableItemData> variables;
        for (const auto& variable : Script->variables) variables.push_back({variable, Script});
        scriptVariablePool->Set(variables);
        noScriptVariablesGo->SetActive(variables.empty());
    }
    if (currentScriptTab == ACTIONS) {
        UpdateScriptActionsHeaderButtons();
        // A place without a block is the script's own list, and depth 0 is the outermost level of
        // rows.
        actionList->Show({.script = Script}, 0);
    }
}

void RavuScriptEditorUI::ShowStart() {
    nameInputField->SetTextWithoutNotify(Script->name);
    // While the name is still a numbered one, such as "Script 5", all of it is selected, so typing
    // replaces it. The prefixes must match the names that Create is given.
    nameInputField->selectsAll = IsNumbered(Script->name, Script->function ? "Function " : "Script ");
    activationsGo->SetActive(!Script->function);
    parametersGo->SetActive(Script->function);
    if (Script->function) {
        std::vector<RavuScriptParameterItemData> parameters;
        for (const auto& parameter : Script->parameters) parameters.push_back({Script, parameter});
        // Functions end here: the activation count, the condition and the triggers below are for
        // other scripts only.
        return parameterPool->Set(parameters);
    }
    activationCountInput->Show(Script->maxActivationCount);
    conditionItem->Initialize(
        {.name = Localization::Get("condition"),
         .categories = {RavuValueCategory::BOOL},
         .value = Script->condition,
         .set = [id = Script->id](RavuValuePtr value) {
             ScriptEdits::Edit(
                 id, "editor_change_edit_script", [&](RavuScript& script) { script.condition = value; });
         }});
    std::vector<RavuScriptActivationItemData> activations;
    for (const auto& activation : Script->activations) activations.push_back({Script, activation});
    activationPool->Set(activations);
}

// An empty name is refused with a toast, and the field goes back to the stored name without
// raising another change.
void RavuScriptEditorUI::OnChangeName(const std::string& text) {
    if (!text.empty()) {
        return ScriptEdits::Edit(
            Script->id, "editor_change_edit_script", [&](RavuScript& script) { script.name = text; });
    }
    ShowToast("name_cannot_be_empty");
    nameInputField->SetTextWithoutNotify(Script->name);
}

void RavuScriptEditorUI::OnClickAddActivation() {
    const auto add = [id = Script->id](const std::any& kind) {
        ScriptEdits::Edit(id, "editor_change_edit_script", [&](RavuScript& script) {
            // The namespace is needed: a plain Create would find the member function of this class
            // and hide the one that makes records.
            script.activations.push_back(Brastel::Create(std::any_cast<RavuScriptActivationType>(kind)));
        });
    };
    Dialogs::Get<GenericPickerUI>().Open(KindChoices<RavuScriptActivationType>(), add, true);
}

// The parameter is a local draft with a suggested name; the dialog gets it together with the
// script.
void RavuScriptEditorUI::OnClickAddParameter() {
    RavuScriptParameter parameter;
    parameter.name = Numbered("Parameter", Script->parameters.size());
    Dialogs::Get<RavuScriptParameterUI>().Open(parameter, *Script, false);
}

// --- Its actions ------------------------------------------------------------------------------------------

void RavuScriptEditorUI::UpdateScriptActionsHeaderButtons() {
    const bool isAnySelected = Script->AnyActionSelected();
    copyButton->SetInteractable(isAnySelected);
    deleteButton->SetInteractable(isAnySelected);
}

// The place is copied into the answer of the picker, since the row that asked may show something
// else by then. Its index must not exceed the size of the list: an index equal to the size
// appends, a smaller one pushes later actions back.
void RavuScriptEditorUI::AddAction(const ActionPlace& place) {
    const auto add = [place](const std::any& kind) {
        const auto action = Brastel::Create(std::any_cast<RavuScriptActionType>(kind));
        RavuScriptActionList& list = place.List();
        // Done before the insertion, so the index still counts exactly the actions that will stand
        // before the new one.
        TakeOverTargets(*action, list, place.index);
        ScriptEdits::Edit(place.script->id, "editor_change_add_action", [&](RavuScript&) {
            list.insert(list.begin() + std::ptrdiff_t(place.index), action);
        });
    };
    Dialogs::Get<GenericPickerUI>().Open(KindChoices<RavuScriptActionType>(), add, true);
}

void RavuScriptEditorUI::PasteActions(const ActionPlace& place) {
    if (!CanPasteActions()) return;
    // The clipboard also serves other levels, so its content is fitted to the present one at each
    // paste.
    const RecordList<RavuScriptAction> copies = actionListClipboard.For(*ObjectEditor().LevelData);
    ScriptEdits::Edit(place.script->id, "editor_change_add_action", [&](RavuScript&) {
        RavuScriptActionList& list = place.List();
        // The copies keep their order: two of them pasted at index 1 take 1 and 2, and the action
        // that was at 1 moves to 3.
        list.insert(list.begin() + std::ptrdiff_t(place.index), copies.begin(), copies.end());
    });
}

// Selection is no step of the history, so the refresh has to be asked for here.
void RavuScriptEditorUI::SetAllSelected(bool selected) {
    Script->SetAllActionsSelected(selected);
    UpdateUI();
}

void RavuScriptEditorUI::OnClickCopy() {
    RecordList<RavuScriptAction> copied;
    CollectSelected(Script->actions, copied);
    // The level is stored along with the copies, for pasting into another one later. The refresh
    // then lets the paste buttons appear.
    actionListClipboard = {copied, *ObjectEditor().LevelData};
    UpdateUI();
}

// All selected actions go in one edit, so a single undo brings them back.
void RavuScriptEditorUI::OnClickDelete() {
    ScriptEdits::Edit(
        Script->id, "editor_change_delete_action", [](RavuScript& script) { EraseSelected(script.actions); });
}

// One step for the whole tree, under the same keys that a single row uses for its own collapsing.
void RavuScriptEditorUI::SetCollapseAll(bool collapsed) {
    ScriptEdits::Edit(
        Script->id, collapsed ? "editor_change_collapse_action" : "editor_change_expand_action",
        [&](RavuScript& script) { Collapse(script.actions, collapsed); });
}

}
