// The pads, zones and anchors, and what touching them does to the character.
//
// A row in ObjectKinds.cpp joins the tag of a pad's collider with a function (CharacterEntity&, const
// Object&). It stands here, beside the pad. Those that need the character's own means, its jump for example,
// are methods of it (CharacterAbilities.cpp).
//
// Directions are those of their objects: "up" and "right" in the world.
#pragma once

#include "src/shared/core/MathUtils.h"
#include "src/shared/game/entities/EntityKind.h"
#include "src/shared/level/GameColors.h"

namespace Brastel {

class CharacterEntity;

// A pad that older recordings may show as activated for a while.
struct ExtendedPadState : EntityState {
    float extendedDuration = 0;
};

template <class Record>
class ExtendedPad : public EntityKind<Record> {
public:
    void ResetState() override {
        Entity::ResetState();
        extendedDuration = 0;
    }
    void SaveState(EntityState& state) const override {
        Entity::SaveState(state);
        static_cast<Record&>(state).extendedDuration = extendedDuration;
    }
    void LoadState(const EntityState& state) override {
        Entity::LoadState(state);
        extendedDuration = static_cast<const Record&>(state).extendedDuration;
    }
    void Interpolate(const EntityState& state, float t) override {
        Entity::Interpolate(state, t);
        float target = static_cast<const Record&>(state).extendedDuration;
        extendedDuration =
            MathUtils::LerpAngleUnclamped(extendedDuration, target, MathUtils::Clamp(t, 0.0f, 1.0f));
    }

    float extendedDuration = 0;
};

// Drives the character along the ground.
struct BoosterEntityState : EntityState {};
class BoosterEntity final : public EntityKind<BoosterEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    int32_t direction = 0;  // 1 to its right, -1 to its left
    Color arrowsColor = GREEN_COLOR, backgroundColor = PURPLE_COLOR;
};

// Throws the character upwards.
struct BumperEntityState : ExtendedPadState {};
class BumperEntity final : public ExtendedPad<BumperEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    float impulse = 32;
    Color padColor = GREEN_COLOR, footColor = DARK_PURPLE_COLOR, tertiaryColor = Color::White();
};

// A press in the air dashes to its right.
struct DasherEntityState : ExtendedPadState {};
class DasherEntity final : public ExtendedPad<DasherEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    Color color = GREEN_COLOR;
};

// Allows one jump in the air.
struct DoubleJumperEntityState : ExtendedPadState {};
class DoubleJumperEntity final : public ExtendedPad<DoubleJumperEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    Color color = GREEN_COLOR;
};
void TouchDoubleJumper(CharacterEntity& character, const Object& pad);

// Turns the character around.
struct SwitcherEntityState : ExtendedPadState {};
class SwitcherEntity final : public ExtendedPad<SwitcherEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    // The facing that it gives, by the character's ground axis; 0 while it stands along gravity.
    int32_t GetDirection(Vector2 gravityNormal) const;

    int32_t direction = 1;  // to its right, or -1 to its left
    Color color = GREEN_COLOR;
};

// A press glides upwards in its beam.
struct FanEntityState : EntityState {};
class FanEntity final : public EntityKind<FanEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void Initialize(Game& game) override;
    void UpdateSize();

    float size = 10;  // length of the beam
    Color lightColor = GREEN_COLOR, footColor = DARK_PURPLE_COLOR, tertiaryColor = Color::White();
    Ref<Object> scaleTransform;
};
DESCRIBE(FanEntity, scaleTransform)

// Slows falls; a jump from it goes the other way.
struct GrabberEntityState : EntityState {};
class GrabberEntity final : public EntityKind<GrabberEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    Color color = GREEN_COLOR;
};
void TouchGrabber(CharacterEntity& character, const Object& grabber);

// Turns gravity over.
struct GravityPortalEntityState : EntityState {};
class GravityPortalEntity final : public EntityKind<GravityPortalEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void Initialize(Game& game) override;
    void UpdateSize();

    float size = 3;  // length of the field
    bool reverseDirection = true;
    Color lightColor = GREEN_COLOR, footColor = DARK_PURPLE_COLOR, tertiaryColor = PURPLE_COLOR;
    Ref<Object> scaleTransform;
};
DESCRIBE(GravityPortalEntity, scaleTransform)

// A press near by swings on it.
struct HookAnchorEntityState : EntityState {};
class HookAnchorEntity final : public EntityKind<HookAnchorEntityState> {
public:
    float radius = 8;  // of its reach, in its object's scale
    Color centerColor = GREEN_COLOR, center2Color = PURPLE_COLOR, rangeColor = GREEN_COLOR;
};

// Brings dead team-mates back.
struct RevivePadEntityState : EntityState {};
class RevivePadEntity final : public EntityKind<RevivePadEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
};
void TouchRevivePad(CharacterEntity& character, const Object& pad);

}
