// What can be activated: buttons activate what is linked to them, doors open, triggers run scripts.
#pragma once

#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/EntityKind.h"
#include "src/shared/level/objects/RavuPropertyValue.h"

namespace Brastel {

class Collider;

// Pressed once by a character.
struct ButtonEntityState : EntityState {
    bool activated = false;
};
class ButtonEntity final : public EntityKind<ButtonEntityState>, public IActivatableEntity {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void ResetState() override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;

    bool IsActivated() const override { return activated; }
    void Activate(Entity* source) override;
    void Deactivate(Entity* source) override;

    bool activated = false;
    bool bounce = true;                                                     // the character jumps off it
    IntListPtr linkedObjectIds = std::make_shared<std::vector<int32_t>>();  // the entities that it activates
    std::string activationScriptId;
};

// Opens after some activations.
struct DoorEntityState : EntityState {
    int32_t activationCount = 0;
};
class DoorEntity final : public EntityKind<DoorEntityState>, public IActivatableEntity {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void ResetState() override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;
    void SynchronizeTransform() override;

    bool CanActivate() const { return activationCount < totalActivationCount; }  // is closed
    bool IsActivated() const override { return !CanActivate(); }
    void Activate(Entity* source) override;
    void Deactivate(Entity* source) override;

    int32_t activationCount = 0;
    int32_t totalActivationCount = 1;  // needed to open it
    float size = 3;                    // its length
    Ref<Object> scaleTransform;
    Ref<Collider> colliderRef;
};
DESCRIBE(DoorEntity, scaleTransform, colliderRef)

// An area that runs a script for who enters it.
struct TriggerEntityState : EntityState {
    int32_t activationCount = 0;
};
class TriggerEntity final : public EntityKind<TriggerEntityState>, public IActivatableEntity {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void ResetState() override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;

    bool CanActivate() const { return maxActivationCount < 1 || activationCount < maxActivationCount; }
    bool IsActivated() const override { return !CanActivate(); }
    void Activate(Entity* source) override;
    void Deactivate(Entity* source) override;  // it can be activated anew

    int32_t activationCount = 0;
    int32_t maxActivationCount = 1;  // below 1: any number
    std::string triggerTag;          // "itemSpawn": items of events may appear here
    Color color = Color::FromBytes(0, 240, 255, 50);
    bool allPlayers = false;  // waits until every character is inside
    std::string activationScriptId;
    Ref<Collider> colliderRef;
    Ref<Object> unscaleTransform;  // keeps its size however large the area is

private:
    static constexpr int32_t MAX_DEPTH = 16;
    int32_t depth = 0;  // of scripts that activate this very trigger again
};
DESCRIBE(TriggerEntity, colliderRef, unscaleTransform)

}
