// A script of a tile level: a named list of actions that an entity runs in order.
#pragma once

#include "engine/data/DateTime.h"
#include "src/core/RecordList.h"
#include "src/scripting/tile/GameScriptAction.h"

namespace Brastel {

struct GameScript {
    GameScript();  // a new id, created now
    explicit GameScript(const SerializedGameScript& record);
    SerializedGameScript ToSerialized() const;

    std::string id;
    std::string name;
    DateTime creationDate;
    RecordList<GameScriptAction> actions;
};

}
