/*
 * Draws the actions of a script as nested rows and turns taps on them into edits. A list view
 * makes one row for each action of its list. An expanded row shows its values and, if it is a
 * block, hands its inner lists to list views one level deeper, so the tree builds itself by
 * recursion. An ActionPlace tells each row where it stands. Changes go through EditorOf to
 * ScriptEdits, or to the editor dialog for adding and pasting, while selecting writes straight to
 * the action.
 */
#include "src/features/editor/objects/scripts/RavuScriptActionItem.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "src/features/editor/objects/scripts/RavuScriptEditorUI.h"
#include "src/features/editor/objects/scripts/ScriptChoices.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RavuScriptActionListView)
REGISTER_COMPONENT(RavuScriptActionItem)

namespace {

RavuScriptEditorUI& Editor() { return Dialogs::Get<RavuScriptEditorUI>(); }

// The result holds markup, so it goes to the row as it is, while the names of variables and
// functions pass through EscapeTags first.
std::string MissingText(std::string_view key) {
    return "<color=" + ToText(GetColors().inputErrorColor).substr(0, 7) + ">" + Localization::Get(key) +
           "</color>";
}

// Makes changes of a script's actions, each a step of the history. Rows hand it to what they open: they may
// show something else by the time of the answer.
auto EditorOf(const RavuScript& script, std::string key = "editor_change_edit_action") {
    // The lambda owns the id and the key, so it can outlive both the row and the call that made
    // it.
    return [id = script.id, key = std::move(key)](const std::function<void()>& change) {
        ScriptEdits::Edit(id, key, [&](RavuScript&) { change(); });
    };
}

}

// Returns the list itself, not a copy, so callers insert and swap in place. The index plays no
// part here. A block of the wrong kind makes the cast to a reference throw std::bad_cast, so
// isElse may be set only for a condition block.
RavuScriptActionList& ActionPlace::List() const {
    if (!block) return script->actions;
    if (isElse) return dynamic_cast<ConditionBlockRavuScriptAction&>(*block).elseActions;
    return dynamic_cast<ContainerRavuScriptAction&>(*block).actions;
}

// --- Lists ------------------------------------------------------------------------------------------------

void RavuScriptActionListView::Show(const ActionPlace& start, int depth) {
    place = start;
    // The pool is made on the first call and used again by later ones.
    if (!actionPool) {
        actionPool.emplace(*actionContainer, Content::Current().Get<Template>("rows/script_action"));
    }
    std::vector<RavuScriptActionItemData> rows;
    for (const auto& action : place.List()) {
        ActionPlace own = place;
        // The number of rows so far is the index of this action: the third one finds two rows and
        // gets index 2.
        own.index = rows.size();
        rows.push_back({std::move(own), action, depth});
    }
    actionPool->Set(rows);
    pasteLastButton->SetActive(Editor().CanPasteActions());
}

// The end is worked out at the tap, and an index equal to the size means behind the last action.
void RavuScriptActionListView::OnClickAddLast() {
    place.index = place.List().size();
    Editor().AddAction(place);
}

void RavuScriptActionListView::OnClickPasteLast() {
    place.index = place.List().size();
    Editor().PasteActions(place);
}

// --- An action --------------------------------------------------------------------------------------------

void RavuScriptActionItem::Initialize(const RavuScriptActionItemData& newData) {
    data = newData;
    const RavuScriptAction& action = *data.action;
    const std::vector<Color>& colors = GetColors().ravuValueColors;
    // The colors repeat with depth: with three of them, depth 4 takes the one at index 1. The list
    // of colors must not be empty, or the remainder would divide by zero.
    thread->SetColor(colors[size_t(data.depth) % colors.size()].WithAlpha(0.5f));
    // Being selected wins over depth; otherwise even and odd depths alternate, which sets a block
    // apart from what is in it.
    box->SetStyle(action.selected ? "chosen action" : data.depth % 2 == 0 ? "action" : "inner action");
    typeLabel->SetText(StringUtils::NicifySlug(EnumName(action.type)));
    collapseIcon->object->SetLocalAngle(action.collapsed ? 0 : -90);
    waitButton->SetActive(HasWait(action.type));
    waitIcon->SetActive(action.wait);
    noWaitIcon->SetActive(!action.wait);
    upButton->SetInteractable(data.place.index > 0);
    // Adding to the index rather than subtracting from the size keeps the unsigned numbers from
    // wrapping. Of three actions the last has index 2, and 2 + 1 < 3 is false, so it cannot go
    // down.
    downButton->SetInteractable(data.place.index + 1 < data.place.List().size());
    selectedToggle->SetOnWithoutNotify(action.selected);
    pasteBeforeButton->SetActive(Editor().CanPasteActions());
    contentGo->SetActive(!action.collapsed);
    // A collapsed row builds no content, so the recursion into inner lists stops here until it is
    // expanded.
    if (!action.collapsed) ShowContent();
}

void RavuScriptActionItem::ShowContent() {
    Rows rows;
    if (const auto variable = std::dynamic_pointer_cast<VariableRavuScriptAction>(data.action)) {
        AddVariableRows(rows, variable);
    }
    if (const auto call = std::dynamic_pointer_cast<RunFunctionRavuScriptAction>(data.action)) {
        AddFunctionRows(rows, call);
    }
    AddPropertyRows(rows);
    if (!valuePool) valuePool.emplace(*valueContainer, nullptr, true);
    valuePool->Set(rows);

    // A failed pointer cast gives null and so false. The two checks are separate because a
    // condition block needs both lists.
    const bool isBlock = dynamic_cast<ContainerRavuScriptAction*>(data.action.get());
    const bool hasElse = dynamic_cast<ConditionBlockRavuScriptAction*>(data.action.get());
    actionList->object->SetActive(isBlock);
    elseList->object->SetActive(hasElse);
    elseLabel->SetActive(hasElse);
    // The inner list names this action as its block, and its rows come back to ShowContent one
    // level deeper.
    if (isBlock) actionList->Show({data.place.script, data.action, false}, data.depth + 1);
    if (hasElse) elseList->Show({data.place.script, data.action, true}, data.depth + 1);
}

// --- What it says -----------------------------------------------------------------------------------------

void RavuScriptActionItem::AddVariableRows(
    Rows& rows, const std::shared_ptr<VariableRavuScriptAction>& action) const {
    // The lambdas below copy this shared pointer, which keeps the script alive while a picker is
    // open.
    const std::shared_ptr<RavuScript> script = data.place.script;
    const std::shared_ptr<RavuVariable> variable = FindVariable(script.get(), action->variableId);
    const auto setter = std::dynamic_pointer_cast<SetVariableRavuScriptAction>(action);
    const auto edit = EditorOf(*script);
    const auto choose = [=](const std::any& id) {
        const auto chosen = FindVariable(script.get(), std::any_cast<int32_t>(id));
        // A value fits only the type it was made for. Going to a variable of another type, or from
        // a missing one, puts in the default of the new type; a variable of the same type keeps
        // the value.
        const bool isOther = !variable || variable->type != chosen->type;
        edit([&] {
            action->variableId = chosen->id;
            if (setter && isOther) setter->value = GetDefaultValue(chosen->type);
        });
    };
    // Three cases: a found variable shows its name, id 0 means none was chosen yet, and another id
    // without a variable is shown as missing.
    rows.push_back(
        {.name = Localization::Get("variable"),
         .text = variable                  ? EscapeTags(variable->name)
                 : action->variableId == 0 ? "--"
                                           : MissingText("missing_variable"),
         .choose = [=] {
             Dialogs::Get<GenericPickerUI>().Open(VariableChoices(script.get()), choose, true);
         }});
    if (!setter) return;
    // Without the variable nobody knows what its value may be.
    rows.push_back(
        {.name = Localization::Get("value"),
         .categories = variable ? GetCompatibleCategories(variable->type) : std::vector<RavuValueCategory>(),
         .value = variable ? setter->value : nullptr,
         .set = [=](RavuValuePtr value) { edit([&] { setter->value = std::move(value); }); }});
}

void RavuScriptActionItem::AddFunctionRows(
    Rows& rows, const std::shared_ptr<RunFunctionRavuScriptAction>& action) const {
    const ScriptEdits::ScriptPtr function = ScriptEdits::Find(action->scriptId);
    const auto edit = EditorOf(*data.place.script);
    const auto choose = [=](const std::any& id) {
        edit([&] { action->scriptId = std::any_cast<int32_t>(id); });
    };
    rows.push_back(
        {.name = Localization::Get("function"),
         .text = function                ? EscapeTags(function->name)
                 : action->scriptId == 0 ? "--"
                                         : MissingText("missing_script"),
         .choose = [=] { Dialogs::Get<GenericPickerUI>().Open(ScriptChoices(true), choose, true); }});
    // The parameters are declared by the function, so without it there are no rows to show for
    // them.
    if (!function) return;
    for (const auto& parameter : function->parameters) {
        const int32_t id = parameter->id;
        // A call stores only values that differ in origin from the default: with a default of 5
        // and a stored 8 the row shows 8, and a reset removes the 8 so that 5 shows again.
        rows.push_back(
            {.name = StringUtils::NicifyCamel(parameter->name),
             .categories = GetCompatibleCategories(parameter->type),
             .value = action->parameterValues.GetOr(id, parameter->defaultValue),
             .set =
                 [=](RavuValuePtr value) {
                     edit([&] { action->parameterValues.Set(id, std::move(value)); });
                 },
             .reset = [=] { edit([&] { action->parameterValues.Remove(id); }); }});
    }
}

void RavuScriptActionItem::AddPropertyRows(Rows& rows) const {
    const auto edit = EditorOf(*data.place.script);
    // The closures hold the action and the name of the property, not the property pointer, and
    // look the property up by name when they run.
    for (const RavuScriptAction::Property* property : data.action->properties) {
        rows.push_back(
            {.name = StringUtils::NicifyCamel(property->name),
             .categories = property->categories,
             .value = property->value,
             .set = [edit, action = data.action, name = property->name](
                        RavuValuePtr value) { edit([&] { action->SetProperty(name, std::move(value)); }); },
             .reset = [edit, action = data.action,
                       name = property->name] { edit([&] { action->ResetProperty(name); }); }});
    }
}

// --- Its buttons ------------------------------------------------------------------------------------------

void RavuScriptActionItem::OnClickAddBefore() { Editor().AddAction(ActionPlace(data.place)); }
// The place is copied because pasting refreshes the rows, which can overwrite data while the call
// still runs.
void RavuScriptActionItem::OnClickPasteBefore() { Editor().PasteActions(ActionPlace(data.place)); }

// Swaps the action with its neighbor in the same list; it does not move into or out of a block.
// The place is copied since the edit may refill this row.
void RavuScriptActionItem::Move(int step) {
    const ActionPlace place = data.place;
    // A step of -1 wraps around as unsigned: index 2 becomes 1, while index 0 becomes the largest
    // size_t and fails the check below.
    const size_t target = place.index + size_t(step);  // beyond the end when it was the first one
    if (target >= place.List().size()) return;
    EditorOf (*place.script)([&] { std::swap(place.List()[place.index], place.List()[target]); });
}

void RavuScriptActionItem::OnClickToggleWait() {
    EditorOf (*data.place.script)([action = data.action] { action->wait = !action->wait; });
}

void RavuScriptActionItem::OnChangeSelected(bool on) {
    // Set without ScriptEdits, so selecting is no step of the history. The header buttons and this
    // row are therefore refreshed by hand.
    data.action->selected = on;
    Editor().UpdateScriptActionsHeaderButtons();
    // Initialize assigns its argument to data, so it is given a copy.
    Initialize(RavuScriptActionItemData(data));
}

void RavuScriptActionItem::OnClickToggleCollapse() {
    // The key is picked from the state before the change: a collapsed action is about to be
    // expanded.
    const auto edit = EditorOf(
        *data.place.script,
        data.action->collapsed ? "editor_change_expand_action" : "editor_change_collapse_action");
    edit([action = data.action] { action->collapsed = !action->collapsed; });
}

}
