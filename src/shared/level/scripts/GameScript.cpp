/*
 * Makes a new script or rebuilds one from its stored record, and turns it back into such a record,
 * action by action in the same order.
 */
#include "src/shared/level/scripts/GameScript.h"

#include "engine/base/Random.h"

namespace Brastel {

GameScript::GameScript() : id(Random::Guid()), creationDate(DateTime::Now()) {}

GameScript::GameScript(const SerializedGameScript& record)
    : id(record.id), name(record.name), creationDate(DateTime::Parse(record.creationDate)) {
    // Create throws for a type name it doesn't know, and then no script comes into being.
    for (const SerializedGameScriptAction& action : record.actions) actions.push_back(Create(action));
}

SerializedGameScript GameScript::ToSerialized() const {
    SerializedGameScript record{id, name, creationDate.ToRoundTripText(), {}};
    for (const auto& action : actions) record.actions.push_back(action->ToSerialized());
    return record;
}

}
