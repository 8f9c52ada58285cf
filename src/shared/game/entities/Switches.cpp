/*
 * Runs the entities that others switch on and off. A button activates the entities it links to and
 * then its script; a door counts activations and opens by its collider; a trigger counts them and
 * runs a script each time. Their flags and counts are cleared at every start of a run and travel
 * in snapshots. Activate may lead back to the same entity, which the button stops by its flag and
 * the trigger by a limit on depth.
 */
#include "src/shared/game/entities/Switches.h"

#include "engine/physics/Collider.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/EntityEvents.h"
#include "src/shared/game/entities/TileProperties.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

REGISTER_COMPONENT(ButtonEntity)
REGISTER_COMPONENT(DoorEntity)
REGISTER_COMPONENT(TriggerEntity)

// --- Button

void ButtonEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    // The list of links is filled in place, so linkedObjectIds must already point to one.
    TileProperties(tile, *data)
        .Read("rotation", rotation)
        .Read("bounce", bounce)
        .Read("linkedObjects", *linkedObjectIds)
        .Read("activationScript", activationScriptId);
}

void ButtonEntity::ResetState() {
    Entity::ResetState();
    activated = false;
}

void ButtonEntity::SaveState(EntityState& state) const {
    Entity::SaveState(state);
    static_cast<ButtonEntityState&>(state).activated = activated;
}

void ButtonEntity::LoadState(const EntityState& state) {
    Entity::LoadState(state);
    activated = static_cast<const ButtonEntityState&>(state).activated;
}

void ButtonEntity::Activate(Entity* source) {
    if (activated) return;
    // Set before anything is set off. If buttons 1 and 2 link to each other, 1 activates 2, 2
    // calls 1 again, and that call returns at the check above.
    activated = true;
    IntListPtr links = linkedObjectIds;  // what they set off may change the level
    for (size_t n = 0; links && n < links->size(); ++n) {
        if ((*links)[n] == id) continue;
        // The cast gives null for a null entity and for kinds that can't be activated; such ids
        // are passed over and the rest still run.
        auto* linked = dynamic_cast<IActivatableEntity*>(game->GetEntityWithId((*links)[n]));
        if (linked) linked->Activate(this);
    }
    // The script comes after the links and sees them already activated. It gets whoever pressed
    // the button as its source, not the button.
    RunLevelScript(*this, activationScriptId, "button", {source});
    ReportIncident(*this, GameIncidentType::OBJECT_ACTIVATE);
}

void ButtonEntity::Deactivate(Entity*) {
    if (!activated) return;
    // The linked entities aren't told: what the button activated stays so.
    activated = false;
    ReportIncident(*this, GameIncidentType::OBJECT_DEACTIVATE);
}

// --- Door

void DoorEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .Read("rotation", rotation)
        .Read("size", size)
        .Read("activationCount", totalActivationCount);
    // Done once at loading; a later change of size doesn't reach the object by itself.
    if (scaleTransform) scaleTransform->SetLocalScale(Vector3(1, size, 1));
}

void DoorEntity::ResetState() {
    Entity::ResetState();
    activationCount = 0;
    // Closes a door that the last run left open.
    if (colliderRef) colliderRef->SetEnabled(true);
}

void DoorEntity::SaveState(EntityState& state) const {
    Entity::SaveState(state);
    static_cast<DoorEntityState&>(state).activationCount = activationCount;
}

void DoorEntity::LoadState(const EntityState& state) {
    Entity::LoadState(state);
    activationCount = static_cast<const DoorEntityState&>(state).activationCount;
}

void DoorEntity::SynchronizeTransform() {
    Entity::SynchronizeTransform();
    // LoadState changes only the count, so the collider is brought in line here. It stands outside
    // the base's check for rest, since a door can open without moving.
    if (colliderRef) colliderRef->SetEnabled(CanActivate());
}

void DoorEntity::Activate(Entity*) {
    if (!CanActivate()) return;
    // Counted before CanActivate is asked again: the door stays solid while it can take another
    // activation, and the one that uses up the last opens it.
    ++activationCount;
    if (colliderRef) colliderRef->SetEnabled(CanActivate());
    ReportIncident(*this, GameIncidentType::OBJECT_ACTIVATE);
}

void DoorEntity::Deactivate(Entity*) {
    // Nothing to take back, so no incident is reported either.
    if (activationCount == 0) return;
    // Drops the whole count, not one activation: a door at 3 goes to 0, not to 2.
    activationCount = 0;
    if (colliderRef) colliderRef->SetEnabled(true);
    ReportIncident(*this, GameIncidentType::OBJECT_DEACTIVATE);
}

// --- Trigger

void TriggerEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .Read("tag", triggerTag)
        .Read("color", color)
        .Read("scaleX", scale.x)
        .Read("scaleY", scale.y)
        .Read("rotation", rotation)
        .Read("activationCount", maxActivationCount)
        .Read("allPlayers", allPlayers)
        .Read("activationScript", activationScriptId);
    // Needs the scale read just above. A trigger of 4 by 2 gives its part 0.25 by 0.5, which
    // cancels out to 1; a side of 0 gives 0 instead of a division by zero.
    CancelScale(unscaleTransform, scale);
}

void TriggerEntity::ResetState() {
    Entity::ResetState();
    activationCount = 0;
}

void TriggerEntity::SaveState(EntityState& state) const {
    Entity::SaveState(state);
    static_cast<TriggerEntityState&>(state).activationCount = activationCount;
}

void TriggerEntity::LoadState(const EntityState& state) {
    Entity::LoadState(state);
    activationCount = static_cast<const TriggerEntityState&>(state).activationCount;
}

void TriggerEntity::Activate(Entity* source) {
    if (!CanActivate()) return;
    // A script that activates this trigger comes back in here before the outer call has returned.
    // The limit ends such a chain with a log entry, where a high activation count alone would let
    // it run on.
    if (depth == MAX_DEPTH) {
        game->LogScriptError("trigger", "script " + activationScriptId + " activates its own trigger");
        return;
    }
    // Goes up before the script starts, so a nested call already finds this activation counted.
    ++activationCount;
    ++depth;
    RunLevelScript(*this, activationScriptId, "trigger", {source});
    // Pairs with the increment around the script, so depth counts only calls nested in one another
    // and not activations that follow each other.
    --depth;
}

// Gives the trigger all its activations back. Unlike button and door, it reports no incident.
void TriggerEntity::Deactivate(Entity*) { activationCount = 0; }

}
