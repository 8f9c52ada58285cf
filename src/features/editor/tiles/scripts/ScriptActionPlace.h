// An action of a script, by its place. Undo replaces scripts, and pickers answer late: whoever holds on to an
// action does it by this, and looks it up each time.
#pragma once

#include <string>

#include "src/shared/level/scripts/GameScriptAction.h"

namespace Brastel {

struct ScriptActionPlace {
    std::string scriptId;
    size_t index = 0;
    GameScriptActionType type{};

    const GameScriptAction* Find() const;  // null when another one, or nothing, is there now
    GameScriptAction* Edit() const;        // the same to be changed; the caller registers the change
    // These register themselves. False: it is gone, or the text doesn't fit.
    bool SetProperty(std::string_view name, std::string_view text) const;
    bool ResetProperty(std::string_view name) const;
};

}
