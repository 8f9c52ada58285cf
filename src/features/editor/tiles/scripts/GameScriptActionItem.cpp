/*
 * Shows one action of the open script as a list row and passes the row's buttons on to the
 * GameScriptUI found among its parents. The row knows its action only by its place: script id,
 * index and type. Adding, moving and deleting are done by the dialog, which then refills the list
 * with new places, while the wait toggle writes to the action through the place itself. Property
 * rows are built only when the row is unfolded.
 */
#include "src/features/editor/tiles/scripts/GameScriptActionItem.h"

#include "src/features/editor/StoredNames.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/scripts/GameScriptUI.h"

namespace Brastel {

REGISTER_COMPONENT(GameScriptActionItem)

GameScriptUI& GameScriptActionItem::Editor() const { return *object->GetInParents<GameScriptUI>(); }

// The script and the action are read without a check, so the place must point into the script that
// the dialog shows at this moment.
void GameScriptActionItem::Initialize(const ScriptActionPlace& data) {
    place = data;
    const size_t count = Editor().FindScript()->actions.size();
    // With 3 actions, index 2 is the last: it can't move down, and it alone offers to add after
    // itself, since any other gap is reached through "add before" on the next row.
    const bool isLast = place.index + 1 == count;
    moveUpButton->SetInteractable(place.index > 0);
    moveDownButton->SetInteractable(!isLast);
    addAfterButton->SetActive(isLast);
    indexLabel->SetText(std::to_string(place.index + 1));
    typeLabel->SetText(StoredNames::Action(EnumName(place.type)));
    // Without notifying, or merely showing the row would run OnChangeWait and register a change.
    waitToggle->SetOnWithoutNotify(place.Find()->wait);
    // A row can be filled again for another action, so it starts folded and its old property rows
    // are out of sight.
    HideProperties();
}

void GameScriptActionItem::ShowProperties() {
    const GameScriptAction* action = place.Find();
    if (!action) return;
    std::vector<GameScriptActionPropertyItemData> rows;
    for (const GameScriptActionPropertySpec& spec : action->GetSpec().properties)
        rows.push_back({place, spec});
    if (!propertyPool) propertyPool.emplace(*propertyContainer);
    propertyPool->Set(rows);
    propertyContainer->SetActive(!rows.empty());
    arrow->SetLocalAngle(-90);
}

void GameScriptActionItem::HideProperties() {
    propertyContainer->SetActive(false);
    arrow->SetLocalAngle(0);
}

void GameScriptActionItem::OnClickToggleProperties() {
    propertyContainer->IsActive() ? HideProperties() : ShowProperties();
}

void GameScriptActionItem::OnClickAddBefore() { Editor().AddAction(place.index); }
void GameScriptActionItem::OnClickAddAfter() { Editor().AddAction(place.index + 1); }
void GameScriptActionItem::OnClickMoveUp() {
    // The index is unsigned, so 0 - 1 would wrap to a huge number.
    if (place.index > 0) Editor().MoveAction(place.index, place.index - 1);
}
// MoveAction turns down an index past the end, so the last row needs no check here.
void GameScriptActionItem::OnClickMoveDown() { Editor().MoveAction(place.index, place.index + 1); }
void GameScriptActionItem::OnClickDelete() { Editor().DeleteAction(place.index); }

void GameScriptActionItem::OnChangeWait(bool on) {
    GameScriptAction* action = place.Edit();
    if (!action) return;
    action->wait = on;
    EditorScreen::Current().RegisterChange("editor_change_edit_action", true);
}

}
