// What entities set off in their game: scripts of the level, and incidents for the scripts that wait for
// them.
#pragma once

#include <string>
#include <string_view>

#include "src/shared/game/GameIncident.h"

namespace Brastel {

class Entity;
struct GameScriptContext;

// In tile levels. Nothing for an empty id; the log says when there is no such script. `source` names the kind
// of entity there.
void RunLevelScript(
    Entity& entity, const std::string& scriptId, std::string_view source, const GameScriptContext& context);

// In object levels, where scripts may wait for it.
void ReportIncident(const Entity& entity, GameIncidentType type, float damageAmount = 0);

}
