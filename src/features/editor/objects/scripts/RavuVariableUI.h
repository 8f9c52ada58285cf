// The dialogs for what scripts remember and what functions are given: a name, a type and a first value.
//
// While something new is made, nothing reaches the level before it is created. What exists already is changed
// at once, each time as a step of the history; its type stays.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/editor/objects/scripts/RavuValueItem.h"
#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

class DeclarationUI : public BaseUI {
public:
    using BaseUI::Open;
    void UpdateUI();
    void OnChangeName(const std::string& text);
    void OnChangeType(int index);  // that of the category
    void OnClickCreate();

    void OnCreate() override;

protected:
    DESCRIBED_PRIVATELY(DeclarationUI)

    // The dialog's own copy.
    struct Fields {
        std::string& name;
        RavuValueCategory& type;
        RavuValuePtr& value;
        std::string_view valueKey;  // of the text that names the value
    };
    virtual Fields Edited() = 0;
    virtual void Create() = 0;  // in the level
    virtual void Store() = 0;   // in place of the one with its id

    void Open(int32_t ownerScriptId, bool edits);

    int32_t scriptId = 0;  // whose it is; 0: the level's

private:
    void Change();

    Ref<Label> title;
    Ref<TextField> nameInputField;
    Ref<Dropdown> typeDropdown;
    Ref<RavuValueItem> valueItem;
    Ref<Object> bottomGo;

    bool edit = false;
};
DESCRIBE_DERIVED(
    DeclarationUI, BaseUI, title, nameInputField, typeDropdown, valueItem, bottomGo, OnChangeName,
    OnChangeType, OnClickCreate)

class RavuVariableUI final : public DeclarationUI {
public:
    static constexpr std::string_view VIEW = "views/ravu_variable";

    using BaseUI::Open;
    // Of the level without a script. `edit`: it exists already.
    void Open(const RavuVariable& newVariable, const RavuScript* script, bool edit);

private:
    Fields Edited() override {
        return {variable->name, variable->type, variable->initialValue, "initial_value"};
    }
    void Create() override;
    void Store() override;

    std::shared_ptr<RavuVariable> variable = std::make_shared<RavuVariable>();
};
DESCRIBE_DERIVED(RavuVariableUI, DeclarationUI)

class RavuScriptParameterUI final : public DeclarationUI {
public:
    static constexpr std::string_view VIEW = "views/ravu_script_parameter";

    using BaseUI::Open;
    void Open(const RavuScriptParameter& newParameter, const RavuScript& script, bool edit);

private:
    Fields Edited() override {
        return {parameter->name, parameter->type, parameter->defaultValue, "default_value"};
    }
    void Create() override;
    void Store() override;

    std::shared_ptr<RavuScriptParameter> parameter = std::make_shared<RavuScriptParameter>();
};
DESCRIBE_DERIVED(RavuScriptParameterUI, DeclarationUI)

}
