// Tile scripts as texts: the form of old level files and of what the editor copies.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"

namespace Brastel {

struct SerializedGameScriptActionProperty {
    std::string name, value;
};
DESCRIBE(SerializedGameScriptActionProperty, name, value)

struct SerializedGameScriptAction {
    std::string type;  // the name of a GameScriptActionType
    bool wait = false;
    std::vector<SerializedGameScriptActionProperty> properties;
};
DESCRIBE(SerializedGameScriptAction, type, wait, properties)

struct SerializedGameScript {
    std::string id, name;
    std::string creationDate;  // in the round-trip form, with its time zone
    std::vector<SerializedGameScriptAction> actions;
};
DESCRIBE(SerializedGameScript, id, name, creationDate, actions)

}
