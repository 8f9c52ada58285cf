/*
 * Builds the picker's entries for the scripts and variables of the level being edited, and finds a
 * variable by its id. Each entry carries an id as its value, which FindVariable can resolve for
 * variables. Both variable functions look at the script first and at the level second.
 */
#include "src/features/editor/objects/scripts/ScriptChoices.h"

#include "engine/data/Text.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

void SortByName(std::vector<GenericItemData>& choices) {
    // Stable, so entries whose names compare as equal keep the order they were collected in.
    std::ranges::stable_sort(choices, IsBefore, &GenericItemData::text);
}

}

std::vector<GenericItemData> ScriptChoices(bool onlyFunctions) {
    std::vector<GenericItemData> choices;
    for (const auto& [id, script] : ObjectEditor().LevelData->ravuScripts) {
        if (script->function || !onlyFunctions) choices.push_back({.text = script->name, .value = id});
    }
    SortByName(choices);
    return choices;
}

std::vector<GenericItemData> VariableChoices(
    const RavuScript* script, std::optional<RavuValueCategory> category) {
    const auto isWanted = [&](const RavuVariable& variable) {
        return !category || variable.type == *category;
    };
    // Kept apart because only the level's variables are sorted; those of the script stay in the
    // script's own order.
    std::vector<GenericItemData> choices, global;
    if (script) {
        for (const auto& variable : script->variables) {
            if (!isWanted(*variable)) continue;
            choices.push_back({variable->name, Localization::Get("script"), nullptr, variable->id});
        }
    }
    for (const auto& [id, variable] : ObjectEditor().LevelData->variables) {
        if (isWanted(*variable)) global.push_back({variable->name, Localization::Get("global"), nullptr, id});
    }
    SortByName(global);
    choices.insert(choices.end(), global.begin(), global.end());
    return choices;
}

std::shared_ptr<RavuVariable> FindVariable(const RavuScript* script, int32_t variableId) {
    if (script) {
        for (const auto& variable : script->variables) {
            // With the same id in both places, the script's variable wins over the level's.
            if (variable->id == variableId) return variable;
        }
    }
    const auto* found = ObjectEditor().LevelData->variables.Find(variableId);
    return found ? *found : nullptr;
}

}
