/*
 * Runs a unit through a level: tile data fills its fields, Initialize remembers the starting
 * values, and ResetState returns to them. What changes in a run sits in the UnitState base, which
 * is copied whole to and from snapshots. Health alone decides whether the unit is dead, and the
 * collider follows it. Damage and Kill both end in Die, which runs once per life.
 */
#include "src/shared/game/entities/UnitEntity.h"

#include "engine/physics/Body.h"
#include "engine/physics/PolygonCollider.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/EntityEvents.h"
#include "src/shared/game/entities/TileProperties.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

REGISTER_COMPONENT(UnitEntity)

void UnitEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .ReadPicture(atlasName, spriteName, color)
        .Read("blendMode", blendMode)
        .Read("scaleX", scale.x)
        .Read("scaleY", scale.y)
        .Read("rotation", rotation)
        .Read("physicsType", physicsType)
        .Read("direction", direction)
        .Read("health", health)
        .Read("killer", killer)
        .Read("damageFromJump", damageFromJump)
        .Read("damageFromDash", damageFromDash)
        .Read("reverseDirOnDmg", reverseDirectionOnDamage)
        .Read("floating", floating)
        .Read("feetOffset", feetOffset)
        .Read("deathScript", deathScriptId)
        .Read("layer", layer)
        .Read("orderInLayer", orderInLayer)
        .Read("staticColor", isStaticColor);
}

void UnitEntity::Initialize(Game& owner) {
    TintedEntity::Initialize(owner);
    initialDirection = direction;
    initialHealth = health;
    if (body) body->SetDynamic(false);
    if (colliderRef) colliderRef->SetTrigger(physicsType == UnitPhysicsType::KINEMATIC_TRIGGER);
    UpdateSprite();
}

void UnitEntity::UpdateSprite() {
    if (!gameSprite) return;
    gameSprite->Initialize(atlasName, spriteName);
    // Without a sprite the collider keeps the paths it had.
    if (!colliderRef || !gameSprite->spriteRenderer) return;
    if (const auto& sprite = gameSprite->spriteRenderer->GetSprite())
        colliderRef->SetPaths(sprite->Outlines());
}

void UnitEntity::InitializeRavuProperties(RavuObjectUpdate update) {
    if (HasAny(update, RavuObjectUpdate::MESH)) UpdateSprite();
}

void UnitEntity::ResetState() {
    TintedEntity::ResetState();
    // Wipes direction and health too, so the remembered values must be put back after it: a unit
    // loaded with health 25 would otherwise restart with 10.
    static_cast<UnitState&>(*this) = {};
    direction = initialDirection;
    health = initialHealth;
    if (colliderRef) colliderRef->SetEnabled(true);
}

void UnitEntity::SaveState(EntityState& state) const {
    TintedEntity::SaveState(state);
    // The record has two bases, so the state is cast to the whole record first; the assignment
    // then copies just the UnitState part.
    static_cast<UnitState&>(static_cast<UnitEntityState&>(state)) = *this;
}

void UnitEntity::LoadState(const EntityState& state) {
    TintedEntity::LoadState(state);
    static_cast<UnitState&>(*this) = static_cast<const UnitEntityState&>(state);
}

void UnitEntity::Interpolate(const EntityState& state, float t) {
    TintedEntity::Interpolate(state, t);
    spriteRotation = MathUtils::LerpAngleUnclamped(
        spriteRotation, static_cast<const UnitEntityState&>(state).spriteRotation,
        MathUtils::Clamp(t, 0.0f, 1.0f));
}

void UnitEntity::SynchronizeTransform() {
    Entity::SynchronizeTransform();
    // Derived from health each time, so a loaded state that revives or kills the unit also
    // switches its collider.
    if (colliderRef) colliderRef->SetEnabled(!IsDead());
}

void UnitEntity::Damage(float amount) {
    if (IsDead()) return;
    health -= amount;
    // Reports the full amount, even beyond the health left: a hit of 10 on health 3 reports 10,
    // and Die then sets health to 0.
    ReportIncident(*this, GameIncidentType::OBJECT_DAMAGED, amount);
    if (IsDead()) Die();
}

void UnitEntity::Kill() {
    if (!IsDead()) Die();
}

void UnitEntity::Die() {
    // Kill comes here with health left. It must be 0 before the script and the incident, so that a
    // Damage or Kill that they cause returns at once.
    health = 0;
    if (colliderRef) colliderRef->SetEnabled(false);
    StopScripts();
    RunLevelScript(*this, deathScriptId, "unit", {});
    ReportIncident(*this, GameIncidentType::OBJECT_DEATH);
}

}
