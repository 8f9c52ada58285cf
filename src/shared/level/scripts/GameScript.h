// A script of a tile level: a named list of actions that an entity runs in order.
#pragma once

#include "engine/data/DateTime.h"
#include "engine/object/Routine.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/scripts/GameScriptAction.h"
#include "src/shared/level/scripts/GameScriptContext.h"

namespace Brastel {

class Entity;
struct ScriptLoad;

struct GameScript {
    GameScript();  // a new id, created now
    explicit GameScript(const SerializedGameScript& record);
    SerializedGameScript ToSerialized() const;

    // The routine belongs to the entity, and keeps the script.
    static RoutineHandle Run(
        std::shared_ptr<const GameScript> script, Entity& entity, const GameScriptContext& context);
    static void ForgetWork(ScriptLoad& load);  // once a step

    std::string id;
    std::string name;
    DateTime creationDate;
    RecordList<GameScriptAction> actions;
};

}
