// One action of the script that is open. Its properties unfold below it.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/tiles/scripts/GameScriptActionPropertyItem.h"

namespace Brastel {

// Declared only, because GameScriptUI.h includes this header and the two can't include each other.
class GameScriptUI;

// Initialize may run again on the same object with another place, so whatever a row shows must be
// set there anew.
class GameScriptActionItem final : public Component, public IPoolItem<ScriptActionPlace> {
public:
    void Initialize(const ScriptActionPlace& data) override;
    void ShowProperties();
    void HideProperties();

    void OnClickToggleProperties();
    void OnClickAddBefore();
    void OnClickAddAfter();
    void OnClickMoveUp();
    void OnClickMoveDown();
    void OnClickDelete();
    void OnChangeWait(bool on);  // the next action starts when this one has ended

private:
    DESCRIBED_PRIVATELY(GameScriptActionItem)
    GameScriptUI& Editor() const;

    Ref<Button> moveUpButton, moveDownButton;
    Ref<Object> addAfterButton, arrow, propertyContainer;
    Ref<Label> indexLabel, typeLabel;
    Ref<Toggle> waitToggle;

    // Empty until ShowProperties first runs, as the pool needs the container that the rows go
    // into.
    std::optional<ItemPool<GameScriptActionPropertyItem, GameScriptActionPropertyItemData>> propertyPool;
    // The index is right only until actions are added, moved or deleted. GameScriptUI calls
    // UpdateUI after each of these, which gives the rows new places.
    ScriptActionPlace place;
};
DESCRIBE(
    GameScriptActionItem, moveUpButton, moveDownButton, addAfterButton, arrow, propertyContainer, indexLabel,
    typeLabel, waitToggle, OnClickToggleProperties, OnClickAddBefore, OnClickAddAfter, OnClickMoveUp,
    OnClickMoveDown, OnClickDelete, OnChangeWait)

}
