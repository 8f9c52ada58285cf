// One script of a tile level: its name and its actions, in the order in which they run.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/features/editor/tiles/scripts/GameScriptActionItem.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

class GameScriptUI final : public GameScriptUIBase {
public:
    void OnCreate() override;
    void Open(const std::string& scriptId);
    // After the player has pointed at something in the level: the script is there as they left it.
    void Reopen();
    void UpdateUI() override;
    void UpdateUndoRedoButtons() override;

    const GameScript* FindScript() const;  // the one that it shows; null when the level lost it
    // Makes an action of the chosen kind there.
    void AddAction(size_t index);
    void MoveAction(size_t index, size_t newIndex);
    void DeleteAction(size_t index);

    void OnClickAddAction();
    void OnChangeName(const std::string& text);
    void OnClickUndo();
    void OnClickRedo();
    void OnClickScriptList();

private:
    DESCRIBED_PRIVATELY(GameScriptUI)
    using BaseUI::Open;
    Routine ScrollToLast();

    Ref<Button> undoButton, redoButton;
    Ref<TextField> nameInputField;
    Ref<ScrollView> actionList;
    Ref<Object> actionContainer, noActionsGo;
    Ref<Dropdown> actionTypeDropdown;
    Ref<Toggle> copyTargetToggle;  // a new action takes over the targets of the last one that has any

    std::optional<ItemPool<GameScriptActionItem, ScriptActionPlace>> actionPool;
    std::string scriptId;
    std::shared_ptr<const GameScript> shown;  // by which it knows that undo has replaced it
};
DESCRIBE_DERIVED(
    GameScriptUI, BaseUI, stepToast, undoButton, redoButton, nameInputField, actionList, actionContainer,
    noActionsGo, actionTypeDropdown, copyTargetToggle, OnClickAddAction, OnChangeName, OnClickUndo,
    OnClickRedo, OnClickScriptList)

}
