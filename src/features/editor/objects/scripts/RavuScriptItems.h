// The rows of the script editor that aren't actions: scripts in their list, and the triggers, parameters and
// variables of a script.
#pragma once

#include <memory>
#include <optional>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/features/editor/objects/scripts/RavuValueItem.h"
#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

// A script or function. A long press copies, duplicates or deletes it.
class RavuScriptItem final : public Component, public IPoolItem<std::shared_ptr<RavuScript>> {
public:
    // Runs again when the row is given another script, so it sets each label, the icon and the
    // style anew.
    void Initialize(const std::shared_ptr<RavuScript>& newScript) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    // Copy, Duplicate and Delete are reached through the callbacks of the tooltip, which is why
    // DESCRIBE doesn't list them.
    void Copy();
    void Duplicate();
    void Delete();

private:
    DESCRIBED_PRIVATELY(RavuScriptItem)

    Ref<StyledBox> background;
    Ref<Image> iconImage;
    Ref<Label> nameLabel, startLabel, actionCountLabel;
    // Shared with the level's data, not a copy: the row reads the script as it is at the time of a
    // click.
    std::shared_ptr<RavuScript> script;
};
DESCRIBE(
    RavuScriptItem, background, iconImage, nameLabel, startLabel, actionCountLabel, OnClickSelect,
    OnLongPressTooltip)

struct RavuScriptActivationItemData {
    // Gives the id under which ScriptEdits finds the script to change.
    std::shared_ptr<RavuScript> script;
    std::shared_ptr<RavuScriptActivation> activation;
};

// A trigger of a script, with a nested row for each of its values.
class RavuScriptActivationItem final : public Component, public IPoolItem<RavuScriptActivationItemData> {
public:
    void Initialize(const RavuScriptActivationItemData& newData) override;
    void OnClickDelete();

private:
    DESCRIBED_PRIVATELY(RavuScriptActivationItem)

    Ref<Label> typeLabel;
    Ref<Object> valueContainer;
    // Empty until the first Initialize, since it needs valueContainer to be set.
    std::optional<ItemPool<RavuValueItem, RavuValueItemData>> valuePool;
    // Keeps the script and the trigger alive while the row shows them.
    RavuScriptActivationItemData data;
};
DESCRIBE(RavuScriptActivationItem, typeLabel, valueContainer, OnClickDelete)

struct RavuScriptParameterItemData {
    // Needed beside the parameter because edits go through the script that holds it.
    std::shared_ptr<RavuScript> script;
    std::shared_ptr<RavuScriptParameter> parameter;
};

// A parameter of a function. A click edits or deletes it, a long press duplicates it.
class RavuScriptParameterItem final : public Component, public IPoolItem<RavuScriptParameterItemData> {
public:
    void Initialize(const RavuScriptParameterItemData& newData) override;
    void OnClickEdit();
    void OnClickDelete();
    void OnLongPressTooltip();
    void Duplicate();

private:
    DESCRIBED_PRIVATELY(RavuScriptParameterItem)

    Ref<Label> nameLabel;
    RavuScriptParameterItemData data;
};
DESCRIBE(RavuScriptParameterItem, nameLabel, OnClickEdit, OnClickDelete, OnLongPressTooltip)

struct RavuVariableItemData {
    std::shared_ptr<RavuVariable> variable;
    std::shared_ptr<RavuScript> script;  // null: the level's
};

// A variable of a script or of the level; data.script tells which, and edits and deletions depend
// on it.
class RavuVariableItem final : public Component, public IPoolItem<RavuVariableItemData> {
public:
    void Initialize(const RavuVariableItemData& newData) override;
    void OnClickEdit();
    void OnClickDelete();
    void OnLongPressTooltip();
    void Duplicate();

private:
    DESCRIBED_PRIVATELY(RavuVariableItem)

    Ref<Label> nameLabel;
    RavuVariableItemData data;
};
DESCRIBE(RavuVariableItem, nameLabel, OnClickEdit, OnClickDelete, OnLongPressTooltip)

}
