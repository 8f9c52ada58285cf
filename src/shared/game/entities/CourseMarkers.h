// The marks of the course: where one revives, where the run ends, and named places.
#pragma once

#include "src/shared/game/entities/EntityKind.h"
#include "src/shared/level/GameColors.h"

namespace Brastel {

struct CheckpointEntityState : EntityState {};
class CheckpointEntity final : public EntityKind<CheckpointEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    bool restoreVelocity = false;  // who revives here goes on as fast as it came
};

// Counts a lap or ends the run.
struct EndFlagEntityState : EntityState {};
class EndFlagEntity final : public EntityKind<EndFlagEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    Color flagColor = GREEN_COLOR, borderColor = DARK_PURPLE_COLOR, tertiaryColor = Color::White();
    Color lapFlagColor = YELLOW_COLOR;
    Ref<Object> unscaleTransform;  // optional; keeps its size however large the flag's area is
};
DESCRIBE(EndFlagEntity, unscaleTransform)

struct PointEntityState : EntityState {};
class PointEntity final : public EntityKind<PointEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    std::string pointTag;  // "itemSpawn": items of events may appear here
};

}
