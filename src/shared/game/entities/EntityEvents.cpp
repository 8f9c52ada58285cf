/*
 * Starts level scripts and records incidents on behalf of an entity. Both go through entity.game,
 * so the entity must have been initialized.
 */
#include "src/shared/game/entities/EntityEvents.h"

#include "src/shared/game/Game.h"

namespace Brastel {

void RunLevelScript(
    Entity& entity, const std::string& scriptId, std::string_view source, const GameScriptContext& context) {
    if (scriptId.empty()) return;
    if (const auto* script = entity.game->levelData->scripts.Find(scriptId)) {
        entity.RunScript(*script, context);
    } else {
        entity.game->LogScriptError(source, "missing script " + scriptId);
    }
}

void ReportIncident(const Entity& entity, GameIncidentType type, float damageAmount) {
    // Callers needn't ask which kind of level they are in: elsewhere the incident is dropped.
    if (!entity.game->levelData->ravuLevel) return;
    entity.game->AddIncident({type, entity.objectRef, damageAmount});
}

}
