/*
 * Carries out changes to scripts and variables on the level data and the running game, and records
 * each as a step of the history. Creating and deleting go through Put, and changes inside a script
 * go through Edit; both end in Register. Nothing is changed unless the editor may edit. The
 * history receives copies, because the live records go on changing.
 */
#include "src/features/editor/objects/scripts/ScriptEdits.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/shared/game/GameScripts.h"

namespace Brastel::ScriptEdits {

namespace {

void Register(EditorHistoryChange change, const std::string& key) {
    ObjectEditor().AddChange(std::move(change));
    ObjectEditor().RegisterChange(key, true);
    // Refreshes the script editor only if it is open, after the change has been made and recorded.
    if (auto* scripts = Dialogs::FindOpen<RavuScriptEditorUIBase>()) scripts->UpdateUI();
}

// Puts a record into the level, or takes it out.
void Put(const ScriptPtr& script, bool create, const std::string& key) {
    RavuEditorScreen& editor = ObjectEditor();
    if (create) {
        // The level and the game are given the same pointer, so a later change made in place is
        // seen by both.
        editor.LevelData->ravuScripts.Set(script->id, script);
        editor.game->LoadRavuScript(script);
    } else {
        editor.LevelData->ravuScripts.Remove(script->id);
        editor.game->RemoveScript(script->id);
    }
    // The step keeps a copy, or later edits of the live script would alter what the history
    // remembers.
    Register(CreateScriptEditorHistoryChange{create, script->id, CopyRecord(script)}, key);
}

void Put(const VariablePtr& variable, bool create, const std::string& key) {
    RavuEditorScreen& editor = ObjectEditor();
    if (create) {
        editor.LevelData->variables.Set(variable->id, variable);
        editor.game->LoadVariable(variable);
    } else {
        editor.LevelData->variables.Remove(variable->id);
        editor.game->RemoveVariable(variable->id);
    }
    Register(CreateVariableEditorHistoryChange{create, variable->id, CopyRecord(variable)}, key);
}

}

// Keeps the wanted id if it can: 7 stays 7 while it is free, but 0 or a taken id is replaced by
// random numbers until one is neither 0 nor taken.
int32_t FreeId(int32_t wanted, const std::function<bool(int32_t id)>& isTaken) {
    while (wanted == 0 || isTaken(wanted)) wanted = Random::AnyInt();
    return wanted;
}

ScriptPtr Find(int32_t scriptId) {
    const ScriptPtr* found = ObjectEditor().LevelData->ravuScripts.Find(scriptId);
    return found ? *found : nullptr;
}

void Edit(int32_t scriptId, const std::string& key, const std::function<void(RavuScript& script)>& change) {
    const ScriptPtr script = Find(scriptId);
    if (!script || !ObjectEditor().MayEdit()) return;
    // Has to be copied before `change` runs, because that works on the level's own record and
    // would leave nothing of the former state.
    const ScriptPtr before = CopyRecord(script);
    change(*script);
    Register(EditScriptEditorHistoryChange{scriptId, before, CopyRecord(script)}, key);
}

void Create(const ScriptPtr& script, const std::string& key) {
    if (!ObjectEditor().MayEdit()) return;
    const auto& scripts = ObjectEditor().LevelData->ravuScripts;
    // The id must be settled before Put, which files the script under it.
    script->id = FreeId(script->id, [&](int32_t id) { return scripts.Has(id); });
    Put(script, true, key);
}

void Delete(int32_t scriptId) {
    const ScriptPtr script = Find(scriptId);
    if (script && ObjectEditor().MayEdit()) Put(script, false, "editor_change_delete_script");
}

// --- Variables --------------------------------------------------------------------------------------------

void CreateVariable(const VariablePtr& variable, int32_t scriptId, const std::string& key) {
    if (scriptId != 0) {
        return Edit(scriptId, key, [&](RavuScript& script) {
            // The script gets a copy, so the caller's record keeps its id. Without a script, the
            // caller's own record goes into the level and may be given a new id.
            AddWithFreeId(script.variables, CopyRecord(variable));
        });
    }
    if (!ObjectEditor().MayEdit()) return;
    const auto& variables = ObjectEditor().LevelData->variables;
    variable->id = FreeId(variable->id, [&](int32_t id) { return variables.Has(id); });
    Put(variable, true, key);
}

void EditVariable(const RavuVariable& changed, int32_t scriptId) {
    const std::string key = "editor_change_edit_variable";
    if (scriptId != 0) {
        return Edit(scriptId, key, [&](RavuScript& script) {
            const auto found = std::ranges::find(
                script.variables, changed.id, [](const VariablePtr& variable) { return variable->id; });
            // Puts a new record in place of the old one, so a pointer taken earlier no longer
            // refers to the script's variable. If the id is not found, the list stays as it is.
            if (found != script.variables.end()) *found = std::make_shared<RavuVariable>(changed);
        });
    }
    RavuEditorScreen& editor = ObjectEditor();
    const VariablePtr* found = editor.LevelData->variables.Find(changed.id);
    if (!found || !editor.MayEdit()) return;
    const VariablePtr variable = *found, before = CopyRecord(variable);
    // The running game knows this very record.
    variable->name = changed.name;
    variable->type = changed.type;
    // The value is copied so that the level doesn't share it with the record the caller goes on
    // editing.
    variable->initialValue = CopyRecord(changed.initialValue);
    Register(EditVariableEditorHistoryChange{variable->id, before, CopyRecord(variable)}, key);
}

void DeleteVariable(int32_t variableId, int32_t scriptId) {
    const std::string key = "editor_change_delete_variable";
    if (scriptId != 0) {
        return Edit(scriptId, key, [&](RavuScript& script) {
            std::erase_if(
                script.variables, [&](const VariablePtr& variable) { return variable->id == variableId; });
        });
    }
    const VariablePtr* found = ObjectEditor().LevelData->variables.Find(variableId);
    // `found` points into the level's own storage, from which Put removes the entry. The extra
    // pointer keeps the variable alive until its id and copy have been taken.
    if (found && ObjectEditor().MayEdit()) Put(VariablePtr(*found), false, key);
}

}
