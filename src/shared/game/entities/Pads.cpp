/*
 * Loads the pads, zones and anchors from their tiles and holds the touch functions that stand
 * beside them. Each loader calls the base and then reads the few properties of its kind. Fans and
 * gravity portals also stretch a part to their size, which happens in Initialize, after loading.
 * The touch functions change nothing on the pad: they set a flag on the character or raise its
 * event.
 */
#include "src/shared/game/entities/Pads.h"

#include <cmath>

#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/TileProperties.h"

namespace Brastel {

REGISTER_COMPONENT(BoosterEntity)
REGISTER_COMPONENT(BumperEntity)
REGISTER_COMPONENT(DasherEntity)
REGISTER_COMPONENT(DoubleJumperEntity)
REGISTER_COMPONENT(SwitcherEntity)
REGISTER_COMPONENT(FanEntity)
REGISTER_COMPONENT(GrabberEntity)
REGISTER_COMPONENT(GravityPortalEntity)
REGISTER_COMPONENT(HookAnchorEntity)
REGISTER_COMPONENT(RevivePadEntity)

namespace {

// Beams and fields grow along their own "up".
void SetLength(const Ref<Object>& part, float length) {
    // The part is optional; without it the size stays a mere number in the entity.
    if (!part) return;
    // Only y is replaced. The width and depth that the part already has are kept.
    Vector3 scale = part->LocalScale();
    part->SetLocalScale(Vector3(scale.x, length, scale.z));
}

}

void BoosterEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    // direction starts at 0, which is neither side, while that of a switcher starts at 1.
    TileProperties(tile, *data).Read("rotation", rotation).Read("direction", direction);
}

void BumperEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation).Read("impulse", impulse);
}

void DasherEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation);
}

void DoubleJumperEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation);
}

// Only sets a flag, so touching two of them at once does no more than touching one.
void TouchDoubleJumper(CharacterEntity& character, const Object&) { character.onDoubleJumper = true; }

void SwitcherEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation).Read("direction", direction);
}

int32_t SwitcherEntity::GetDirection(Vector2 gravityNormal) const {
    // Measures how far the pad's right points along the given axis. With both at (1, 0) the result
    // is 1 and direction is returned as it is; with the pad turned by 180 degrees it is -1 and the
    // sign flips, so the pad keeps sending the same way in the world.
    float along = Dot(gravityNormal, object->Right());
    // A pad whose right is square to the axis has no side to send to, and rounding would pick one
    // at random. For unit vectors this limit is about 0.06 degrees.
    if (std::abs(along) < 0.001f) return 0;
    return along > 0 ? direction : -direction;
}

void FanEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    // Only the field is set here; the beam takes its length in Initialize.
    TileProperties(tile, *data).Read("rotation", rotation).Read("size", size);
}

void FanEntity::Initialize(Game& owner) {
    Entity::Initialize(owner);
    // Has to follow loading, or the beam would get the default length of 10.
    UpdateSize();
}

// Call it after changing size, as the field alone doesn't stretch the beam.
void FanEntity::UpdateSize() { SetLength(scaleTransform, size); }

void GrabberEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation);
}

void TouchGrabber(CharacterEntity& character, const Object&) { character.onGrabber = true; }

void GravityPortalEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    // As with the fan, size reaches the object only through UpdateSize.
    TileProperties(tile, *data)
        .Read("rotation", rotation)
        .Read("size", size)
        .Read("reverseDirection", reverseDirection);
}

void GravityPortalEntity::Initialize(Game& owner) {
    Entity::Initialize(owner);
    UpdateSize();
}

// Sets the length outright instead of multiplying it, so repeated calls give the same result.
void GravityPortalEntity::UpdateSize() { SetLength(scaleTransform, size); }

void RevivePadEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation);
}

void TouchRevivePad(CharacterEntity& character, const Object& touched) {
    // The collider that was touched may sit on a part of the pad, so the entity is looked up
    // through the parents. If there is none, no event is raised.
    if (auto* pad = touched.GetInParents<RevivePadEntity>()) character.OnReviveAll.Raise(*pad);
}

}
