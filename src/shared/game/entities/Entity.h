// The base of everything in a level that behaves: the character, pads, hazards, switches, signs.
//
// An entity keeps its transform in plain fields, on which simulation, snapshots and replays work. The game
// brings fields and object in line at fixed points of the step. Entities of object levels (ravuObject) live
// in the physics world alone: the game doesn't step them.
#pragma once

#include <bit>
#include <memory>
#include <string>

#include "engine/object/Object.h"
#include "src/shared/game/entities/EntityState.h"
#include "src/shared/game/objects/RavuObjectUpdate.h"

namespace Brastel {

class Game;
struct GameScript;
struct GameScriptContext;
struct ObjectTileData;
struct RavuObjectRef;
struct Tile;

class Entity : public Component {
public:
    // Overrides call the base first.
    virtual void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData);
    virtual void Initialize(Game& game);                         // once the level is built
    virtual void InitializeRavuProperties(RavuObjectUpdate) {}   // its object's properties have changed
    virtual std::unique_ptr<EntityState> MakeState() const = 0;  // an empty one of the kind's own type
    virtual void ResetState();                                   // at every start of a run
    // States are of the type that MakeState gives.
    virtual void SaveState(EntityState& state) const;
    virtual void LoadState(const EntityState& state);
    virtual void Interpolate(const EntityState& state, float t);
    virtual void Prepare() {}            // after ResetState, when the run is to be played
    virtual void Step(float) {}          // before the physics
    virtual void PostStep(float) {}      // after them
    virtual void InitializeTransform();  // places the object, static parts included
    // Entity to object, and object to entity. Both do nothing while the entity is at rest.
    virtual void SynchronizeTransform();
    virtual void SynchronizeEntity();

    bool ShouldSynchronizeTransform() const {
        return !isStaticPos || !isStaticScale || !isStaticRotation || forceSynchronizeTransform;
    }
    std::string GetName() const;  // "Double jumper 7"

    // Runs a tile script on this entity.
    RoutineHandle RunScript(std::shared_ptr<const GameScript> script, const GameScriptContext& context);
    void StopScripts();

    int32_t id = 0;
    Vector2 pos, scale{1, 1};  // in the world; a tile is one unit
    float rotation = 0;        // degrees
    Vector2 initialPos, initialScale;
    float initialRotation = 0;
    Vector2Int gridPos;                              // its cell in a tile level
    std::shared_ptr<const ObjectTileData> tileData;  // of a tile level
    // Parts of the transform that never change in a run are neither saved nor synchronised.
    bool isStaticPos = false, isStaticScale = false, isStaticRotation = false;
    bool forceSynchronizeTransform = false;
    std::string startScriptId;
    int32_t runningScriptCount = 0;
    int32_t scriptStops = 0;  // grows with every StopScripts, so that a script can tell that it was stopped
    bool ravuObject = false;
    RavuObjectRef* objectRef = nullptr;  // the source of the incidents that it reports
    bool partialSimulation = false;      // driven from outside, by a replay
    Game* game = nullptr;

private:
    bool IsAsLeft() const {
        using std::bit_cast;
        return bit_cast<uint64_t>(pos) == bit_cast<uint64_t>(left.pos) &&
               bit_cast<uint64_t>(scale) == bit_cast<uint64_t>(left.scale) &&
               bit_cast<uint32_t>(rotation) == bit_cast<uint32_t>(left.rotation) &&
               object->Moves() == left.moves;
    }

    // Fields and object as the last SynchronizeEntity left them. Most entities never move, and carrying their
    // transforms to and fro would be half of a step. Bits are compared, as a run counts by bits.
    struct {
        Vector2 pos, scale;
        float rotation = 0;
        uint32_t moves = UINT32_MAX;
        bool isSettled = false;  // writing them to the object changes nothing; a turned parent may round
    } left;
};

}
