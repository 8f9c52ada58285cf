/*
 * Handles the properties of an action through the list in which they enter themselves: finding,
 * setting, copying and describing them needs no knowledge of the kind. Copy and ResetProperty
 * start from a fresh action made by Create, which gives the same properties in the same order.
 * Counting and selecting are recursive: a list asks its actions, and an action with lists of its
 * own asks those in turn.
 */
#include "src/shared/level/scripts/RavuScriptAction.h"

#include <algorithm>

namespace Brastel {

// The name is kept as a view, so its text has to outlive the action; the kinds pass literals.
RavuScriptAction::Property::Property(
    RavuScriptAction& action, RavuScriptActionPropertySpec spec, int firstVersion)
    : name(spec.name),
      categories(std::move(spec.categories)),
      firstVersion(firstVersion),
      value(std::move(spec.startValue)) {
    // Stores the address of the finished member. That works because the declaring functions below
    // return the Property as a temporary that is built right in the member, without a copy or
    // move.
    action.properties.push_back(this);
}

// Takes a single object as well as a set, so either kind of value can stand here.
RavuScriptAction::Property RavuScriptAction::Objects(std::string_view name, RavuValuePtr value) {
    return {*this, {name, {Category::OBJECT, Category::OBJECT_SET}, std::move(value)}, 1};
}
RavuScriptAction::Property RavuScriptAction::Bool(std::string_view name, bool value, int firstVersion) {
    return {*this, {name, {Category::BOOL}, RavuValue::Bool(value)}, firstVersion};
}
RavuScriptAction::Property RavuScriptAction::Int(std::string_view name, int32_t value) {
    return {*this, {name, {Category::INT}, RavuValue::Int(value)}, 1};
}
RavuScriptAction::Property RavuScriptAction::Float(std::string_view name, float value, int firstVersion) {
    return {*this, {name, {Category::FLOAT}, RavuValue::Float(value)}, firstVersion};
}
RavuScriptAction::Property RavuScriptAction::Text(std::string_view name) {
    return {*this, {name, {Category::STRING}, RavuValue::String("")}, 1};
}
RavuScriptAction::Property RavuScriptAction::Color(std::string_view name, Brastel::Color value) {
    return {*this, {name, {Category::COLOR}, RavuValue::Color(value)}, 1};
}
RavuScriptAction::Property RavuScriptAction::Vector(std::string_view name, Vector2 value) {
    return {*this, {name, {Category::VECTOR}, RavuValue::Vector(value)}, 1};
}
RavuScriptAction::Property RavuScriptAction::Value(std::string_view name, RavuValueCategory category) {
    return {*this, {name, {category}, GetDefaultValue(category)}, 1};
}

std::shared_ptr<RavuScriptAction> RavuScriptAction::Copy() const {
    // Create gives the kind its defaults and its full list of properties; the lines below replace
    // what the source has set.
    std::shared_ptr<RavuScriptAction> copy = Create(type);
    copy->collapsed = collapsed;
    copy->wait = wait;
    copy->selected = selected;
    for (size_t n = 0; n < properties.size(); ++n) {
        // Pairs properties by position. Both actions are of one kind, so index n is the same
        // property in both lists.
        copy->properties[n]->value = CopyRecord(properties[n]->value);
    }
    // Last comes what the list doesn't hold, such as nested actions or the id of a variable.
    copy->CopyContent(*this);
    return copy;
}

RavuScriptAction::Property* RavuScriptAction::FindProperty(std::string_view name) const {
    for (Property* property : properties) {
        if (property->name == name) return property;
    }
    return nullptr;
}

RavuValuePtr RavuScriptAction::GetProperty(std::string_view name) const {
    const Property* property = FindProperty(name);
    return property ? property->value : nullptr;
}

void RavuScriptAction::SetProperty(std::string_view name, RavuValuePtr value) {
    if (Property* property = FindProperty(name)) property->value = std::move(value);
}

// Takes the start value from a new action of the same kind, which is then dropped. For an unknown
// name GetProperty gives null, but SetProperty finds nothing to put it in.
void RavuScriptAction::ResetProperty(std::string_view name) {
    SetProperty(name, Create(type)->GetProperty(name));
}

RavuScriptActionSpec RavuScriptAction::GetSpec() const {
    RavuScriptActionSpec spec;
    for (const Property* property : properties) {
        // The start value stays null: the spec tells names and accepted categories, not what the
        // action holds now.
        spec.properties.push_back({property->name, property->categories, nullptr});
    }
    return spec;
}

int RavuScriptActionList::GetActionCount() const {
    int count = 0;
    // Counts the action itself and then what is nested in it: a repeat block with two waits gives
    // 1 + 2 = 3.
    for (const auto& action : *this) count += 1 + action->GetActionCount();
    return count;
}

void RavuScriptActionList::SetAllActionsSelected(bool selected) const {
    for (const auto& action : *this) action->SetSelectedRecursive(selected);
}

// False for an empty list, so a block without actions depends on its own flag.
bool RavuScriptActionList::AnyActionSelected() const {
    return std::ranges::any_of(*this, [](const auto& action) { return action->AnyActionSelected(); });
}

bool RavuScriptActionList::AllActionsSelected() const {
    return std::ranges::all_of(*this, [](const auto& action) { return action->AllActionsSelected(); });
}

}
