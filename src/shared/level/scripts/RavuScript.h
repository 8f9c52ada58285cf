// A script of an object level: what starts it, what it remembers and what it does. A function is a script
// that other scripts call.
#pragma once

#include "src/shared/level/scripts/RavuScriptAction.h"
#include "src/shared/level/scripts/RavuScriptActivation.h"
#include "src/shared/level/scripts/RavuVariable.h"

namespace Brastel {

struct RavuScript {
    RavuScript();
    RavuScript(const RavuScript& source);

    int32_t id;  // random; a copy keeps the id of its source
    std::string name;
    bool function = false;
    int32_t maxActivationCount = 0;  // between two resets of the game; 0 or less: no limit
    RavuValuePtr condition = RavuValue::Bool(true);
    RecordList<RavuScriptActivation> activations;
    RecordList<RavuScriptParameter> parameters;
    RecordList<RavuVariable> variables;  // a fresh set for every running instance
    RavuScriptActionList actions;

    int GetActionCount() const { return actions.GetActionCount(); }
    void SetAllActionsSelected(bool selected) { actions.SetAllActionsSelected(selected); }
    bool AnyActionSelected() const { return actions.AnyActionSelected(); }
    bool AllActionsSelected() const { return actions.AllActionsSelected(); }
};

}
