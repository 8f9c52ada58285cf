// What kills by its touch alone: the character dies of colliders with the tag "Killer".
#pragma once

#include "src/shared/game/entities/EntityKind.h"
#include "src/shared/level/GameColors.h"

namespace Brastel {

// Stands still, or turns around its place on an arm.
struct SawEntityState : EntityState {
    int32_t direction = 0;
};
class SawEntity final : public EntityKind<SawEntityState> {
public:
    static constexpr float CIRCULAR_SPEED = 180;  // degrees a second

    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void Initialize(Game& game) override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;
    void Step(float dt) override;
    void InitializeTransform() override;
    void SynchronizeTransform() override;

    int32_t direction = 1;  // of the turn: 1 counter-clockwise, -1 clockwise
    Color color = KILL_COLOR;
    bool circular = false;  // on an arm; its template decides
    float radius = 5;       // length of the arm
    Ref<Object> bodyGo, circularArmGo, circularArmScaleTransform, circularArmCenterTransform;

private:
    void PlaceArm();
};
DESCRIBE(SawEntity, circular, bodyGo, circularArmGo, circularArmScaleTransform, circularArmCenterTransform)

struct SpikeEntityState : EntityState {};
class SpikeEntity final : public EntityKind<SpikeEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    Color color = KILL_COLOR;
};

}
