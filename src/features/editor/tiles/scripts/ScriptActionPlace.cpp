/*
 * Resolves a stored script id, index and action type to the live action in the current editor's
 * level, and edits it there. Both setters go through Edit, which looks the place up first, so a
 * vanished script, an index past the end or an action of another type gives null or false, and
 * nothing is changed.
 */
#include "src/features/editor/tiles/scripts/ScriptActionPlace.h"

#include "engine/base/Log.h"
#include "src/features/editor/tiles/EditorScreen.h"

namespace Brastel {

const GameScriptAction* ScriptActionPlace::Find() const {
    const auto* script = EditorScreen::Current().LevelData->scripts.Find(scriptId);
    if (!script || index >= (*script)->actions.size()) return nullptr;
    const auto& action = (*script)->actions[index];
    return action->type == type ? action.get() : nullptr;
}

GameScriptAction* ScriptActionPlace::Edit() const {
    if (!Find()) return nullptr;
    return EditorScreen::Current().EditScript(scriptId)->actions[index].get();
}

bool ScriptActionPlace::SetProperty(std::string_view name, std::string_view text) const {
    GameScriptAction* action = Edit();
    if (!action) return false;
    try {
        action->SetProperty(name, text);
    } catch (...) {
        // Returning here skips RegisterChange, so a text that the action rejects by throwing isn't
        // registered as an edit.
        Log::Warning("a property can't be set: " + Log::CurrentException());
        return false;
    }
    EditorScreen::Current().RegisterChange("editor_change_edit_action", true);
    return true;
}

bool ScriptActionPlace::ResetProperty(std::string_view name) const {
    GameScriptAction* action = Edit();
    if (!action) return false;
    action->ResetProperty(name);
    EditorScreen::Current().RegisterChange("editor_change_edit_action", true);
    return true;
}

}
