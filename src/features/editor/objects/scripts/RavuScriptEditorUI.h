// The scripts of an object level: a list of all scripts, functions and shared variables, or one script with
// what starts it, what it remembers and what it does.
//
// It keeps nothing of the level: it is filled anew after every change. The actions are in RavuScriptActions
// rows (RavuScriptActionItem.h), all other rows in RavuScriptItems.h.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/features/editor/LevelCopy.h"
#include "src/features/editor/objects/scripts/RavuScriptActionItem.h"
#include "src/features/editor/objects/scripts/RavuScriptItems.h"
#include "src/features/editor/objects/scripts/RavuValueItem.h"
#include "src/features/editor/panels/NumberInput.h"

namespace Brastel {

DESCRIBED_ENUM(ScriptEditorListTab, SCRIPTS, VARIABLES)
// The first is that of triggers, or of parameters for a function.
DESCRIBED_ENUM(ScriptEditorScriptTab, START, VARIABLES, ACTIONS)

class RavuScriptEditorUI final : public RavuScriptEditorUIBase {
public:
    void Open() override;
    void UpdateUI() override;
    void UpdateUndoRedoButtons() override;
    void Select(std::shared_ptr<RavuScript> script, ScriptEditorScriptTab tab);
    void Select(std::shared_ptr<RavuScript> script) { Select(std::move(script), currentScriptTab); }

    // Into one of the lists of the script that is shown.
    void AddAction(const ActionPlace& place);
    void PasteActions(const ActionPlace& place);
    bool CanPasteActions() const { return bool(actionListClipboard); }
    void UpdateScriptActionsHeaderButtons();

    void OnClickScriptList();
    void OnClickUndo();
    void OnClickRedo();
    void OnChangeListTab(int index);
    void OnChangeScriptTab(int index);
    void OnClickNewScript();
    void OnClickNewFunction();
    void OnClickPasteScript();
    void OnClickNewVariable();  // of the level, or of the script that is shown
    void OnChangeName(const std::string& text);
    void OnClickAddActivation();
    void OnClickAddParameter();
    void OnClickExpandAll() { SetCollapseAll(false); }
    void OnClickCollapseAll() { SetCollapseAll(true); }
    void OnClickSelectAll() { SetAllSelected(true); }
    void OnClickClearSelection() { SetAllSelected(false); }
    void OnClickCopy();
    void OnClickDelete();

    void OnCreate() override;

    std::shared_ptr<RavuScript> Script;  // null: the list is shown

private:
    DESCRIBED_PRIVATELY(RavuScriptEditorUI)
    void ShowList();
    void ShowScript();
    void ShowStart();
    void Create(const std::string& name, bool function);
    void SetCollapseAll(bool collapsed);
    void SetAllSelected(bool selected);

    Ref<Label> titleLabel, startTabLabel;
    Ref<Object> scriptsButton, listGo, listScriptsGo, listVariablesGo, scriptGo, startGo, activationsGo,
        parametersGo, scriptVariablesGo, actionsGo, actionToolsGo, listScriptContainer, listVariableContainer,
        activationContainer, parameterContainer, scriptVariableContainer, noScriptsGo, noVariablesGo,
        noScriptVariablesGo;
    Ref<Button> undoButton, redoButton, pasteScriptButton, copyButton, deleteButton;
    Ref<ToggleGroup> listTabs, scriptTabs;
    Ref<TextField> nameInputField;
    Ref<NumberInput> activationCountInput;
    Ref<RavuValueItem> conditionItem;
    Ref<RavuScriptActionListView> actionList;

    ScriptEditorListTab currentListTab{};
    ScriptEditorScriptTab currentScriptTab{};
    std::optional<ItemPool<RavuScriptItem, std::shared_ptr<RavuScript>>> listScriptPool;
    std::optional<ItemPool<RavuVariableItem, RavuVariableItemData>> listVariablePool, scriptVariablePool;
    std::optional<ItemPool<RavuScriptActivationItem, RavuScriptActivationItemData>> activationPool;
    std::optional<ItemPool<RavuScriptParameterItem, RavuScriptParameterItemData>> parameterPool;
    LevelCopy<RecordList<RavuScriptAction>> actionListClipboard;  // for all scripts, of other levels too
    float dragStart = 0, draggedCount = 0;
};
DESCRIBE_DERIVED(
    RavuScriptEditorUI, BaseUI, stepToast, titleLabel, startTabLabel, scriptsButton, listGo, listScriptsGo,
    listVariablesGo, scriptGo, startGo, activationsGo, parametersGo, scriptVariablesGo, actionsGo,
    actionToolsGo, listScriptContainer, listVariableContainer, activationContainer, parameterContainer,
    scriptVariableContainer, noScriptsGo, noVariablesGo, noScriptVariablesGo, undoButton, redoButton,
    pasteScriptButton, copyButton, deleteButton, listTabs, scriptTabs, nameInputField, activationCountInput,
    conditionItem, actionList, OnClickScriptList, OnClickUndo, OnClickRedo, OnChangeListTab,
    OnChangeScriptTab, OnClickNewScript, OnClickNewFunction, OnClickPasteScript, OnClickNewVariable,
    OnChangeName, OnClickAddActivation, OnClickAddParameter, OnClickExpandAll, OnClickCollapseAll,
    OnClickSelectAll, OnClickClearSelection, OnClickCopy, OnClickDelete)

}
