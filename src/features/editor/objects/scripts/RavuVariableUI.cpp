/*
 * Runs the dialogs in which a script's variable or a function's parameter gets its name, type and
 * first value. The shared base fills the controls from references into a record that the derived
 * dialog holds, and writes input back through those same references. A derived Open must make its
 * copy of the record before it calls the base, which reads it at once. For an existing record, a
 * change of name or value is stored right away; a new one stays in the dialog until Create.
 */
#include "src/features/editor/objects/scripts/RavuVariableUI.h"

#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/MadeUpNames.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(RavuVariableUI)
REGISTER_COMPONENT(RavuScriptParameterUI)

void DeclarationUI::OnCreate() {
    std::vector<Dropdown::Option> types;
    // UpdateUI and OnChangeType cast between index and category, so each category's number has to
    // be its place in this list.
    for (auto [name, category] : ENUM_ENTRIES<RavuValueCategory>)
        types.push_back({StringUtils::NicifySlug(name)});
    typeDropdown->SetOptions(std::move(types));
}

void DeclarationUI::Open(int32_t ownerScriptId, bool edits) {
    scriptId = ownerScriptId;
    edit = edits;
    BaseUI::Open();
    UpdateUI();
}

void DeclarationUI::UpdateUI() {
    const Fields fields = Edited();
    title->SetText(EscapeTags(fields.name));
    nameInputField->SetTextWithoutNotify(fields.name);
    // A name that still has its numbered form is selected whole, so that typing replaces it.
    nameInputField->selectsAll =
        IsNumbered(fields.name, "Variable ") || IsNumbered(fields.name, "Parameter ");
    typeDropdown->SetIndexWithoutNotify(int(fields.type));
    typeDropdown->SetInteractable(!edit);
    valueItem->Initialize(
        {.name = Localization::Get(fields.valueKey),
         .categories = GetCompatibleCategories(fields.type),
         .value = fields.value,
         .set = [this](RavuValuePtr value) {
             // Asks Edited() again, since `fields` is a local that is gone by the time the value
             // is set.
             Edited().value = std::move(value);
             Change();
         }});
    bottomGo->SetActive(!edit);
}

void DeclarationUI::Change() {
    if (edit) Store();
    UpdateUI();
}

void DeclarationUI::OnChangeName(const std::string& text) {
    if (!text.empty()) {
        Edited().name = text;
        return Change();
    }
    // An empty name is not taken over; UpdateUI puts the last good one back into the field.
    ShowToast("name_cannot_be_empty");
    UpdateUI();
}

void DeclarationUI::OnChangeType(int index) {
    Edited().type = RavuValueCategory(index);
    // The old value belongs to the old type, so it gives way to the default of the new one.
    // Nothing is stored here, as the dropdown is locked while editing.
    Edited().value = GetDefaultValue(Edited().type);
    UpdateUI();
}

void DeclarationUI::OnClickCreate() {
    // Once the dialog is closed, another click must not create a second record.
    if (!IsOpen()) return;
    Close();
    Create();
}

// --- Variables --------------------------------------------------------------------------------------------

void RavuVariableUI::Open(const RavuVariable& newVariable, const RavuScript* script, bool edit) {
    // Each opening needs a record of its own: without a script the level keeps this very pointer
    // after Create, and reusing it would change the level's variable.
    variable = std::make_shared<RavuVariable>(newVariable);
    DeclarationUI::Open(script ? script->id : 0, edit);
}

void RavuVariableUI::Create() {
    ScriptEdits::CreateVariable(variable, scriptId, "editor_change_create_variable");
}

void RavuVariableUI::Store() { ScriptEdits::EditVariable(*variable, scriptId); }

// --- Parameters of functions ------------------------------------------------------------------------------

void RavuScriptParameterUI::Open(
    const RavuScriptParameter& newParameter, const RavuScript& script, bool edit) {
    parameter = std::make_shared<RavuScriptParameter>(newParameter);
    DeclarationUI::Open(script.id, edit);
}

void RavuScriptParameterUI::Create() {
    ScriptEdits::Edit(scriptId, "editor_change_edit_script", [this](RavuScript& script) {
        // The script gets a copy, and a new id, if one is needed, is written to that copy.
        ScriptEdits::AddWithFreeId(script.parameters, CopyRecord(parameter));
    });
}

void RavuScriptParameterUI::Store() {
    ScriptEdits::Edit(scriptId, "editor_change_edit_script", [this](RavuScript& script) {
        for (auto& other : script.parameters) {
            if (other->id == parameter->id) other = CopyRecord(parameter);
        }
    });
}

}
