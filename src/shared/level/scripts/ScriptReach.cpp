/*
 * Works out from a level's scripts which object ids they can get hold of. ScriptWalk first goes
 * through the variables, conditions, parameters and nested actions, and keeps the value types
 * asked for, the ids written out as constants and the spots where an object is used within its
 * group. ScriptReach then fills held with named ids, whole selections, parents and children, in
 * that order. The sets for groups come last, since a use whose object isn't written out counts for
 * everything in held.
 */
#include "src/shared/level/scripts/ScriptReach.h"

#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

using enum RavuValueType;

namespace {

// Where a script deals with objects as they stand in their group.
struct LocalUse {
    // Points into the values of the level itself, which must stay unchanged while the uses are
    // read.
    const RavuValue* objects;
    bool ofPlace;  // else of size or angle
};

// Goes through all scripts once, and keeps what counts.
class ScriptWalk {
public:
    explicit ScriptWalk(const LevelData& level) {
        for (const auto& [id, variable] : level.variables) Read(variable->initialValue);
        for (const auto& [id, script] : level.ravuScripts) Read(*script);
    }
    bool Asks(std::initializer_list<RavuValueType> types) const {
        return std::ranges::any_of(types, [this](RavuValueType type) { return asked.Has(type); });
    }

    OrderedSet<int32_t> named;
    std::vector<LocalUse> localUses;

private:
    void Read(const RavuScript& script) {
        Read(script.condition);
        for (const auto& activation : script.activations) Read(activation->values);
        for (const auto& parameter : script.parameters) Read(parameter->defaultValue);
        for (const auto& variable : script.variables) Read(variable->initialValue);
        Read(script.actions);
    }

    // Properties are read for every action alike; variable changes, function calls and blocks are
    // told by type. An action that keeps values or further actions elsewhere needs a case of its
    // own here, else the ids in them are missed.
    void Read(const RavuScriptActionList& actions) {
        for (const auto& action : actions) {
            const RavuValuePtr offset = ReadLocalUse(*action);
            for (const RavuScriptAction::Property* property : action->properties) {
                Read(offset && property->name == "position" ? offset : property->value);
            }
            if (const auto* change = dynamic_cast<const SetVariableRavuScriptAction*>(action.get()))
                Read(change->value);
            if (const auto* call = dynamic_cast<const RunFunctionRavuScriptAction*>(action.get())) {
                for (const auto& [id, value] : call->parameterValues) Read(value);
            }
            if (const auto* block = dynamic_cast<const ContainerRavuScriptAction*>(action.get()))
                Read(block->actions);
            if (const auto* block = dynamic_cast<const ConditionBlockRavuScriptAction*>(action.get()))
                Read(block->elseActions);
        }
    }

    // Gives by how much it moves its targets, if that is what it does: their place itself doesn't count then.
    RavuValuePtr ReadLocalUse(const RavuScriptAction& action) {
        const auto* change = dynamic_cast<const TransformRavuScriptAction*>(&action);
        const RavuValuePtr global = action.GetProperty("global"), position = action.GetProperty("position");
        // A global flag that is worked out in the run counts as local: the sets rather hold too
        // much than too little.
        const bool isGlobal = global && global->type == BOOL_CONSTANT && global->boolValue;
        if (!change || isGlobal) return nullptr;
        const RavuValuePtr offset = position ? OffsetIn(*position) : nullptr;
        // Targets moved by an offset, or given no position, are noted for size and angle; those
        // given a position outright are noted for place.
        localUses.push_back({change->targetObjects.value.get(), position && !offset});
        return offset;
    }

    // For the target's own place plus (0, 2, 0) this gives the (0, 2, 0), whichever comes first in
    // the sum. In a difference the target's place must come first, as anything minus that place is
    // no shift.
    static RavuValuePtr OffsetIn(const RavuValue& position) {
        const bool isSum = position.type == VECTOR_ADD || position.type == VECTOR_SUBTRACT;
        if (!isSum || !position.subValues || position.subValues->size() != 2) return nullptr;
        const auto isPlaceOfTarget = [](const RavuValue& value) {
            return value.type == VECTOR_OBJECT_POS && value.subValues && value.subValues->size() == 1 &&
                   value.subValues->front()->type == OBJECT_TARGET_OBJECT;
        };
        const auto &first = position.subValues->front(), &second = position.subValues->back();
        if (isPlaceOfTarget(*first)) return second;
        return position.type == VECTOR_ADD && isPlaceOfTarget(*second) ? first : nullptr;
    }

    void Read(const RecordList<RavuValue>& values) {
        for (const auto& value : values) Read(value);
    }
    void Read(const RavuValuePtr& value) {
        if (!value) return;
        asked.Add(value->type);
        if (value->type == OBJECT_CONSTANT) named.Add(value->intValue);
        if (value->type == OBJECT_SET_CONSTANT && value->intListValue) {
            for (int32_t id : *value->intListValue) named.Add(id);
        }
        const bool ofPlace = value->type == VECTOR_OBJECT_POS;
        const bool ofTurn = value->type == VECTOR_OBJECT_SCALE || value->type == FLOAT_OBJECT_ROTATION;
        if (!value->subValues) return;
        if ((ofPlace || ofTurn) && !value->subValues->empty()) {
            localUses.push_back({value->subValues->front().get(), ofPlace});
        }
        Read(*value->subValues);
    }

    OrderedSet<RavuValueType> asked;
};

bool IsGroup(const RavuObjectData& object) {
    const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
    return prefab && prefab->info->type == RavuPrefabType::GROUP;
}

}

ScriptReach::ScriptReach(const LevelData& level) {
    const ScriptWalk scripts(level);
    asksForLayers = scripts.Asks({OBJECT_SET_OBJECTS_IN_LAYER});
    held = scripts.named;

    // What touches something is never a group that is only there for order.
    const bool all = asksForLayers || scripts.Asks({OBJECT_SET_ALL_OBJECTS});
    const bool touched =
        scripts.Asks({OBJECT_ANY_OBJECT}) && scripts.Asks({OBJECT_SOURCE_OBJECT, OBJECT_COLLIDED_OBJECT});
    const bool tagged = scripts.Asks({OBJECT_SET_OBJECTS_WITH_TAG});
    for (const auto& [id, object] : level.objects) {
        if (all || (touched && !IsGroup(*object)) || (tagged && !object->tag.Get().empty())) held.Add(id);
    }

    // A set grows while it is walked, and what stands in a circle comes once.
    const auto addKin = [&](auto&& kinOf) {
        // With parents asked for and 5 held, where 5 lies in 3 and 3 in 1, ids grows to 5, 3, 1.
        // An id without an object in the level stays in held but leads no further.
        std::vector<int32_t> ids(held.begin(), held.end());
        for (size_t n = 0; n < ids.size(); ++n) {
            const auto object = level.GetRavuObject(ids[n]);
            if (!object) continue;
            for (int32_t id : kinOf(*object)) {
                if (held.Add(id)) ids.push_back(id);
            }
        }
    };
    // Parents go first, so that the next step also adds the children of those found here.
    if (scripts.Asks({OBJECT_PARENT}))
        addKin([](const RavuObjectData& object) { return std::vector{object.parentId}; });
    if (scripts.Asks({OBJECT_SET_CHILDREN}))
        addKin([](const RavuObjectData& object) { return object.childrenIds; });

    bool placesAny = false, turnsAny = false;
    // Constants add just their own ids, and the player adds none. What any other expression gives
    // is known in the run alone, so it counts for all of held.
    for (const LocalUse& use : scripts.localUses) {
        OrderedSet<int32_t>& ids = use.ofPlace ? placedInGroup : turnedInGroup;
        const RavuValue& objects = *use.objects;
        if (objects.type == OBJECT_CONSTANT) {
            ids.Add(objects.intValue);
        } else if (objects.type == OBJECT_SET_CONSTANT) {
            for (int32_t id : objects.intListValue.value_or(std::vector<int32_t>())) ids.Add(id);
        } else if (objects.type != OBJECT_PLAYER && objects.type != OBJECT_SET_PLAYERS) {
            (use.ofPlace ? placesAny : turnsAny) = true;
        }
    }
    for (int32_t id : held) {
        if (placesAny) placedInGroup.Add(id);
        if (turnsAny) turnedInGroup.Add(id);
    }
}

}
