// The actions of a script as a tree of rows. A row shows what its kind declares, and nothing here knows the
// kinds one by one: properties come from the record, blocks have lists of their own below.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/StyledBox.h"
#include "src/features/editor/objects/scripts/RavuValueItem.h"
#include "src/shared/level/scripts/RavuScript.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

class RavuScriptActionItem;
class RavuScriptActionListView;

// A place in one of the lists of a script: of the script itself, or of a block, which may have a second one.
struct ActionPlace {
    std::shared_ptr<RavuScript> script;
    std::shared_ptr<RavuScriptAction> block;  // null: right in the script
    bool isElse = false;
    size_t index = 0;

    RavuScriptActionList& List() const;
};

struct RavuScriptActionItemData {
    ActionPlace place;
    std::shared_ptr<RavuScriptAction> action;
    int depth = 0;  // of blocks around it
};

// A list of actions with the button that adds one at its end.
class RavuScriptActionListView final : public Component {
public:
    void Show(const ActionPlace& start, int depth);
    void OnClickAddLast();
    void OnClickPasteLast();

private:
    DESCRIBED_PRIVATELY(RavuScriptActionListView)

    Ref<Object> actionContainer, pasteLastButton;
    std::optional<ItemPool<RavuScriptActionItem, RavuScriptActionItemData>> actionPool;
    ActionPlace place;
};
DESCRIBE(RavuScriptActionListView, actionContainer, pasteLastButton, OnClickAddLast, OnClickPasteLast)

class RavuScriptActionItem final : public Component, public IPoolItem<RavuScriptActionItemData> {
public:
    void Initialize(const RavuScriptActionItemData& newData) override;

    void OnClickAddBefore();
    void OnClickPasteBefore();
    void OnClickMoveUp() { Move(-1); }
    void OnClickMoveDown() { Move(1); }
    void OnClickToggleWait();
    void OnChangeSelected(bool on);
    void OnClickToggleCollapse();

private:
    DESCRIBED_PRIVATELY(RavuScriptActionItem)
    using Rows = std::vector<RavuValueItemData>;

    void ShowContent();
    void AddVariableRows(Rows& rows, const std::shared_ptr<VariableRavuScriptAction>& action) const;
    void AddFunctionRows(Rows& rows, const std::shared_ptr<RunFunctionRavuScriptAction>& action) const;
    void AddPropertyRows(Rows& rows) const;
    void Move(int step);

    Ref<Label> typeLabel;
    Ref<Image> collapseIcon;
    Ref<StyledBox> box, thread;
    Ref<Button> upButton, downButton;
    Ref<Object> waitButton, waitIcon, noWaitIcon, pasteBeforeButton, contentGo, valueContainer, elseLabel;
    Ref<Toggle> selectedToggle;
    Ref<RavuScriptActionListView> actionList, elseList;

    std::optional<ItemPool<RavuValueItem, RavuValueItemData>> valuePool;
    RavuScriptActionItemData data;
};
DESCRIBE(
    RavuScriptActionItem, typeLabel, collapseIcon, box, thread, upButton, downButton, waitButton, waitIcon,
    noWaitIcon, pasteBeforeButton, contentGo, valueContainer, elseLabel, selectedToggle, actionList, elseList,
    OnClickAddBefore, OnClickPasteBefore, OnClickMoveUp, OnClickMoveDown, OnClickToggleWait, OnChangeSelected,
    OnClickToggleCollapse)

}
