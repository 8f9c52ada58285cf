/*
 * Fills the script editor's rows for scripts, triggers, parameters and variables, and turns clicks
 * on them into edits. Initialize stores what the row shows, and the click handlers later read that
 * stored item to open a dialog, show a tooltip or hand a change to ScriptEdits. Initialize has to
 * run first, because the handlers rely on the stored pointers; just the script of a variable may
 * be null. Callbacks that can run later capture ids or shared pointers where they must still hit
 * the same item after the row has moved on to another.
 */
#include "src/features/editor/objects/scripts/RavuScriptItems.h"

#include "engine/content/Content.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/scripts/RavuScriptEditorUI.h"
#include "src/features/editor/objects/scripts/RavuVariableUI.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RavuScriptItem)
REGISTER_COMPONENT(RavuScriptActivationItem)
REGISTER_COMPONENT(RavuScriptParameterItem)
REGISTER_COMPONENT(RavuVariableItem)

using StringUtils::NicifySlug;

// --- Scripts ----------------------------------------------------------------------------------------------

void RavuScriptItem::Initialize(const std::shared_ptr<RavuScript>& newScript) {
    script = newScript;
    background->SetStyle(script->function ? "function row" : "row");
    iconImage->SetSprite(
        Content::Current().Get<Sprite>(UiSprite("main", script->function ? "function_icon" : "script_icon")));
    nameLabel->SetText(script->name);
    // A function shows a fixed word instead of a trigger. The empty check has to come before
    // activations[0], and a script with several triggers shows the type of the first one alone.
    startLabel->SetText(
        script->function              ? Localization::Get("function")
        : script->activations.empty() ? "--"
                                      : NicifySlug(EnumName(script->activations[0]->type)));
    actionCountLabel->SetText(Localization::Get("x_actions", script->GetActionCount()));
}

void RavuScriptItem::OnClickSelect() { Dialogs::Get<RavuScriptEditorUI>().Select(script); }

void RavuScriptItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "copy", .callback = [this] { Copy(); }},
         {.key = "duplicate", .callback = [this] { Duplicate(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void RavuScriptItem::Copy() {
    // The script is stored together with the level it comes from, as its ids have a meaning only
    // there.
    ObjectEditor().clipboard->ScriptClipboard = {*script, *ObjectEditor().LevelData};
    // The editor is refreshed because the clipboard has just changed.
    Dialogs::Get<RavuScriptEditorUI>().UpdateUI();
}

void RavuScriptItem::Duplicate() {
    ScriptEdits::Create(ScriptEdits::Duplicate(*script), "editor_change_duplicate_script");
}

void RavuScriptItem::Delete() {
    // The id is captured instead of the row: by the time the question is answered, the row may
    // show another script.
    Ask("delete_script_confirm", [id = script->id] { ScriptEdits::Delete(id); });
}

// --- Triggers ---------------------------------------------------------------------------------------------

void RavuScriptActivationItem::Initialize(const RavuScriptActivationItemData& newData) {
    data = newData;
    typeLabel->SetText(NicifySlug(EnumName(data.activation->type)));
    std::vector<RavuValueItemData> rows;
    for (const RavuScriptActivationPropertySpec& property : data.activation->GetSpec().properties) {
        // Each pass adds one row, so the number of rows so far is the index of the property: with
        // two rows done, the third property reads values[2]. Skipping a property without adding a
        // row would shift all later ones.
        const size_t index = rows.size();
        // Levels from strangers may lack values.
        if (index >= data.activation->values.size()) break;
        rows.push_back(
            {.name = StringUtils::NicifyCamel(property.name),
             .categories = property.categories,
             .value = data.activation->values[index],
             .set = [activation = data.activation, id = data.script->id, index](RavuValuePtr value) {
                 // Writes to the captured trigger, not to the script that Edit passes in. The
                 // inner lambda captures by reference, so it must run before this setter returns.
                 ScriptEdits::Edit(id, "editor_change_edit_script", [&](RavuScript&) {
                     activation->values[index] = value;
                 });
             }});
    }
    // The pool is built on the first use of the row and kept; later calls just give it new rows.
    if (!valuePool) valuePool.emplace(*valueContainer);
    valuePool->Set(rows);
}

void RavuScriptActivationItem::OnClickDelete() {
    // Compares shared pointers, so a second trigger with the same type and values stays.
    ScriptEdits::Edit(
        data.script->id, "editor_change_edit_script",
        [activation = data.activation](RavuScript& script) { std::erase(script.activations, activation); });
}

// --- Parameters -------------------------------------------------------------------------------------------

void RavuScriptParameterItem::Initialize(const RavuScriptParameterItemData& newData) {
    data = newData;
    nameLabel->SetText(NameWithKind(data.parameter->name, NicifySlug(EnumName(data.parameter->type))));
}

void RavuScriptParameterItem::OnClickEdit() {
    Dialogs::Get<RavuScriptParameterUI>().Open(*data.parameter, *data.script, true);
}

void RavuScriptParameterItem::OnClickDelete() {
    // Matches by id, unlike triggers, which are matched by pointer.
    ScriptEdits::Edit(
        data.script->id, "editor_change_edit_script", [id = data.parameter->id](RavuScript& script) {
            std::erase_if(script.parameters, [&](const auto& other) { return other->id == id; });
        });
}

void RavuScriptParameterItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object, {{.key = "duplicate", .callback = [this] { Duplicate(); }}}, TooltipSide::RIGHT);
}

void RavuScriptParameterItem::Duplicate() {
    // The copy is made while the lambda is built, before Edit runs, and gets its place in the list
    // through AddWithFreeId so that it doesn't share the id of the original.
    ScriptEdits::Edit(
        data.script->id, "editor_change_edit_script",
        [copy = ScriptEdits::Duplicate(*data.parameter)](RavuScript& script) {
            ScriptEdits::AddWithFreeId(script.parameters, copy);
        });
}

// --- Variables --------------------------------------------------------------------------------------------

void RavuVariableItem::Initialize(const RavuVariableItemData& newData) {
    data = newData;
    nameLabel->SetText(NameWithKind(data.variable->name, NicifySlug(EnumName(data.variable->type))));
}

void RavuVariableItem::OnClickEdit() {
    // Passes null for a variable of the level, which has no script around it.
    Dialogs::Get<RavuVariableUI>().Open(*data.variable, data.script.get(), true);
}

void RavuVariableItem::OnClickDelete() {
    // Script id 0 stands for the level itself, here and in Duplicate, so no script may have it.
    ScriptEdits::DeleteVariable(data.variable->id, data.script ? data.script->id : 0);
}

void RavuVariableItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object, {{.key = "duplicate", .callback = [this] { Duplicate(); }}}, TooltipSide::RIGHT);
}

void RavuVariableItem::Duplicate() {
    ScriptEdits::CreateVariable(
        ScriptEdits::Duplicate(*data.variable), data.script ? data.script->id : 0,
        "editor_change_duplicate_variable");
}

}
