/*
 * Loads saws and spikes and turns the saws that sit on an arm. Step changes only the rotation
 * field; SynchronizeTransform then turns the object and sets the arm's parts to fit. The direction
 * of the turn is part of a saw's snapshot, so loading one also restores which way it goes.
 */
#include "src/shared/game/entities/Hazards.h"

#include "src/shared/game/entities/TileProperties.h"

namespace Brastel {

REGISTER_COMPONENT(SawEntity)
REGISTER_COMPONENT(SpikeEntity)

void SawEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .Read("color", color)
        .Read("rotation", rotation)
        .Read("direction", direction)
        .Read("radius", radius);
}

void SawEntity::Initialize(Game& owner) {
    Entity::Initialize(owner);
    if (circular && circularArmGo) circularArmGo->SetActive(true);
}

void SawEntity::SaveState(EntityState& state) const {
    Entity::SaveState(state);
    // The cast holds because states come from MakeState, which makes a SawEntityState for this
    // kind.
    static_cast<SawEntityState&>(state).direction = direction;
}

void SawEntity::LoadState(const EntityState& state) {
    Entity::LoadState(state);
    direction = static_cast<const SawEntityState&>(state).direction;
}

void SawEntity::Step(float dt) {
    // At 180 degrees a second, half a second with direction 1 adds 90. The angle isn't wrapped and
    // keeps growing. A static rotation would keep it from reaching the object.
    if (circular) rotation += float(direction) * CIRCULAR_SPEED * dt;
}

void SawEntity::InitializeTransform() {
    Entity::InitializeTransform();
    PlaceArm();
}

void SawEntity::SynchronizeTransform() {
    Entity::SynchronizeTransform();
    // Runs even when the base finds the entity at rest, as that return ends only the base's part.
    PlaceArm();
}

void SawEntity::PlaceArm() {
    if (!circular) return;
    if (bodyGo) bodyGo->SetLocalPosition(Vector3(radius, 0, 0));
    if (circularArmScaleTransform) {
        // The bar sits halfway and is stretched to the radius. With radius 5 its middle is at 2.5
        // and its scale 5, so a bar one unit long, centred on itself, reaches from 0 to the body
        // at 5.
        circularArmScaleTransform->SetLocalPosition(Vector3(radius / 2, 0, 0));
        circularArmScaleTransform->SetLocalScale(Vector3(radius, 1, 1));
    }
    if (circularArmCenterTransform) circularArmCenterTransform->SetAngle(0);  // doesn't turn with the arm
}

void SpikeEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .Read("color", color)
        .Read("scaleX", scale.x)
        .Read("scaleY", scale.y)
        .Read("rotation", rotation);
}

}
