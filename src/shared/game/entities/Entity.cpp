/*
 * Keeps an entity's transform in plain fields and carries it to and from the engine object.
 * Loading fills the fields, Initialize records them as the start of a run, and ResetState returns
 * to that record. In a step, SynchronizeTransform writes fields to the object and
 * SynchronizeEntity reads them back, both checking against what the last reading left, so that
 * entities at rest cost little. Snapshots go through EntityState and leave out static parts.
 */
#include "src/shared/game/entities/Entity.h"

#include "engine/base/TypeName.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/level/ObjectTileData.h"
#include "src/shared/level/Tile.h"
#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

void Entity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    // The parameter is empty after this move, so the lines below read the member. An override that
    // passes its own pointer by value still holds it after the call.
    tileData = std::move(data);
    id = tileData->entityId;
    isStaticPos = tileData->GetBoolProperty(tile, "staticPos", isStaticPos);
    isStaticScale = tileData->GetBoolProperty(tile, "staticScale", isStaticScale);
    isStaticRotation = tileData->GetBoolProperty(tile, "staticRotation", isStaticRotation);
    startScriptId = tileData->GetStringProperty(tile, "startScript", startScriptId);
}

void Entity::Initialize(Game& owner) {
    game = &owner;
    // Whatever loading sets must be in place by now: ResetState knows no other start.
    initialPos = pos;
    initialScale = scale;
    initialRotation = rotation;
}

void Entity::ResetState() {
    // Only fields go back here. The object follows when InitializeTransform or
    // SynchronizeTransform runs.
    pos = initialPos;
    scale = initialScale;
    rotation = initialRotation;
    StopScripts();
}

void Entity::SaveState(EntityState& state) const {
    // A static part leaves the state at its default, and the flags saved below tell which parts
    // those are. hasTransform stays untouched, so loading such a state moves nothing until someone
    // sets it.
    if (!isStaticPos) state.pos = pos;
    if (!isStaticScale) state.scale = scale;
    if (!isStaticRotation) state.rotation = rotation;
    state.isStaticPos = isStaticPos;
    state.isStaticScale = isStaticScale;
    state.isStaticRotation = isStaticRotation;
}

void Entity::LoadState(const EntityState& state) {
    // Leaves only this base part; an override goes on to load its own fields.
    if (!state.hasTransform) return;
    if (!isStaticPos) pos = state.pos;
    if (!isStaticScale) scale = state.scale;
    if (!isStaticRotation) rotation = state.rotation;
}

void Entity::Interpolate(const EntityState& state, float t) {
    if (!state.hasTransform) return;
    t = MathUtils::Clamp(t, 0.0f, 1.0f);
    // Starts from the present value, not from an earlier snapshot. With pos.x 0, a target of 10
    // and t 0.5, one call gives 5 and a second gives 7.5.
    if (!isStaticPos) pos = pos + (state.pos - pos) * t;
    if (!isStaticScale) scale = scale + (state.scale - scale) * t;
    if (!isStaticRotation) rotation = MathUtils::LerpAngleUnclamped(rotation, state.rotation, t);
}

void Entity::InitializeTransform() {
    // Writes all three parts whatever the flags say, because WriteTransform skips static ones and
    // they would otherwise never reach the object.
    object->SetPosition({pos.x, pos.y, 0});
    object->SetLocalScale({scale.x, scale.y, 1});
    object->SetLocalEuler({0, 0, rotation});
}

// These two stand apart, as an entity at rest comes no further than to the comparisons before them.
[[gnu::noinline]] static void WriteTransform(const Entity& entity, Object& object) {
    if (!entity.isStaticPos) object.SetPosition({entity.pos.x, entity.pos.y, 0});
    if (!entity.isStaticScale) object.SetLocalScale({entity.scale.x, entity.scale.y, 1});
    if (!entity.isStaticRotation) object.SetLocalEuler({0, 0, entity.rotation});
}

[[gnu::noinline]] static void ReadTransform(Entity& entity, const Object& object, auto& left) {
    if (!entity.isStaticPos) entity.pos = object.Position().XY();
    if (!entity.isStaticScale) entity.scale = object.LocalScale().XY();
    if (!entity.isStaticRotation) entity.rotation = object.LocalAngle();
    object.WorldMatrix();  // an object counts its moves only while its matrix is up to date
    // Moves is read last, so that it belongs to these values. isSettled isn't listed and falls
    // back to false: the next SynchronizeTransform has to write once and find out.
    left = {entity.pos, entity.scale, entity.rotation, object.Moves()};
}

void Entity::SynchronizeTransform() {
    // A field or the object has changed since the last reading, so the fields are written and what
    // was known about settling is void.
    if (!IsAsLeft()) {
        left.isSettled = false;
        return WriteTransform(*this, *object);
    }
    if (left.isSettled) return;
    WriteTransform(*this, *object);
    // The values just written were the ones read from the object. If its count of moves stayed the
    // same, writing them has no effect and later calls can stop above.
    left.isSettled = object->Moves() == left.moves;
}

void Entity::SynchronizeEntity() {
    // Reading overwrites the fields. A change to them that SynchronizeTransform hasn't yet written
    // to the object is lost here, so that call comes first.
    if (!IsAsLeft()) ReadTransform(*this, *object, left);
}

std::string Entity::GetName() const {
    std::string kind = TypeName(typeid(*this));
    // Cuts the six letters of "Entity": DoubleJumperEntity becomes DoubleJumper before it is split
    // into words.
    if (kind.ends_with("Entity")) kind.resize(kind.size() - 6);
    return StringUtils::NicifyCamel(kind) + " " + std::to_string(id);
}

RoutineHandle Entity::RunScript(std::shared_ptr<const GameScript> script, const GameScriptContext& context) {
    return GameScript::Run(std::move(script), *this, context);
}

void Entity::StopScripts() {
    object->StopRoutines();
    runningScriptCount = 0;
    ++scriptStops;
}

}
