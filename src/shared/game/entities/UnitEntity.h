// A creature with health. Scripts move it; it kills who touches it, unless they stomp on it or dash into it.
#pragma once

#include "src/shared/game/Sequence.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/TintedEntity.h"
#include "src/shared/graphics/EntityLayer.h"
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

namespace Brastel {

class Body;
class GameSprite;
class PolygonCollider;

DESCRIBED_ENUM(UnitPhysicsType, KINEMATIC_TRIGGER, KINEMATIC_SOLID)

// What scripts do to it in a run.
struct UnitState {
    int32_t direction = 1;
    float spriteRotation = 0;
    float health = 10;
    bool vulnerable = false;  // any stomp and dash hurts it
    Sequence slamCounter{7};  // advanced at each slam, for views to show it
    bool charging = false;
};

struct UnitEntityState : TintState, UnitState {};

class UnitEntity final : public TintedEntity<UnitEntityState>,
                         public UnitState,
                         public IDamageableEntity,
                         public IDirectionableEntity {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void Initialize(Game& game) override;
    void InitializeRavuProperties(RavuObjectUpdate update) override;
    void ResetState() override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;
    void Interpolate(const EntityState& state, float t) override;
    void SynchronizeTransform() override;
    void UpdateSprite();  // its picture, whose outline is its collider

    int32_t GetDirection() const override { return direction; }
    void SetDirection(int32_t value) override { direction = value; }
    bool IsDead() const override { return health <= 0; }
    void Damage(float amount) override;
    void Kill() override;

    int32_t initialDirection = 1;
    float initialHealth = 10;
    std::string atlasName, spriteName;
    BlendMode blendMode = BlendMode::ALPHA;
    UnitPhysicsType physicsType = UnitPhysicsType::KINEMATIC_TRIGGER;
    bool killer = true, damageFromJump = true, damageFromDash = true;
    bool reverseDirectionOnDamage = true;  // who hits it turns around
    bool floating = false;
    float feetOffset = -0.5f;
    std::string deathScriptId;
    EntityLayer layer = EntityLayer::OBJECTS;
    int32_t orderInLayer = 0;
    Ref<Body> body;
    Ref<PolygonCollider> colliderRef;
    Ref<GameSprite> gameSprite;

private:
    void Die();
};
DESCRIBE(UnitEntity, body, colliderRef, gameSprite)

}
