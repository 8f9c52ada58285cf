// The level is copied without what is only looked at, in an order that no editor changes, and written as its
// file would be.
//
// Scripts can ask for any object. What they name, or may find by a tag, counts even if it is a mere picture;
// so does everything once they ask for colours, or for objects of all kinds.
#include "src/shared/game/CourseHash.h"

#include <algorithm>
#include <array>
#include <unordered_set>

#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/objects/ObjectKinds.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "src/shared/level/scripts/GameScriptActions.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

namespace {

template <class Map>
Map Sorted(const Map& map) {
    std::vector<typename Map::Entry> entries(map.begin(), map.end());
    std::ranges::sort(entries, {}, &Map::Entry::key);
    Map sorted;
    sorted.Reserve(entries.size());
    for (auto& [key, value] : entries) sorted.Set(key, std::move(value));
    return sorted;
}

// --- Scripts ----------------------------------------------------------------------------------------------

// Takes from copies of scripts what only their author sees, and finds out for which objects they ask.
class ScriptReader {
public:
    void Read(RavuScript& script) {
        script.name.clear();
        Read(script.condition);
        for (const auto& activation : script.activations) Read(activation->values);
        for (const auto& parameter : script.parameters) {
            parameter->name.clear();
            Read(parameter->defaultValue);
        }
        for (const auto& variable : script.variables) Read(*variable);
        Read(script.actions);
    }
    void Read(RavuVariable& variable) {
        variable.name.clear();
        Read(variable.initialValue);
    }
    void Read(GameScript& script) {
        script.name.clear();
        script.creationDate = {};
        for (const auto& action : script.actions) {
            for (GameScriptAction::AnyProperty* property : action->properties) {
                if (property->spec.type != GameScriptActionPropertyType::LINK) continue;
                const GameScriptPropertyValue value = property->Get();
                if (auto* const* id = std::get_if<int32_t*>(&value)) named.insert(**id);
                if (auto* const* ids = std::get_if<std::vector<int32_t>*>(&value))
                    named.insert((*ids)->begin(), (*ids)->end());
            }
        }
    }

    bool AsksFor(int32_t id) const { return asksForAll || named.contains(id); }
    bool AsksForAll() const { return asksForAll; }

private:
    void Read(const RecordList<RavuValue>& values) {
        for (const RavuValuePtr& value : values) Read(value);
    }
    void Read(const RavuValuePtr& value) {
        if (!value) return;
        switch (value->type) {
            case RavuValueType::OBJECT_CONSTANT:
                named.insert(value->intValue);
                break;
            case RavuValueType::OBJECT_SET_CONSTANT:
                if (value->intListValue)
                    named.insert(value->intListValue->begin(), value->intListValue->end());
                break;
            case RavuValueType::COLOR_OBJECT_COLOR:
            case RavuValueType::OBJECT_SET_ALL_OBJECTS:
            case RavuValueType::OBJECT_SET_OBJECTS_IN_LAYER:
            case RavuValueType::OBJECT_SET_OBJECTS_IN_CIRCLE:
                asksForAll = true;
                break;
            default:
                break;
        }
        if (value->subValues) Read(*value->subValues);
    }
    void Read(const RavuScriptActionList& actions) {
        for (const auto& action : actions) {
            action->collapsed = false;
            for (const RavuScriptAction::Property* property : action->properties) Read(property->value);
            if (auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get())) Read(block->actions);
            if (auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
                Read(block->elseActions);
            if (auto* change = dynamic_cast<SetVariableRavuScriptAction*>(action.get())) Read(change->value);
            if (auto* call = dynamic_cast<RunFunctionRavuScriptAction*>(action.get())) {
                for (const auto& [id, value] : call->parameterValues) Read(value);
            }
        }
    }

    std::unordered_set<int32_t> named;
    bool asksForAll = false;
};

// --- Levels of tiles --------------------------------------------------------------------------------------

bool IsPicture(const Tile& tile) {
    return tile.prefab == "prefabs/objects/tile_image" || tile.prefab == "prefabs/objects/tile_text";
}

void AddTiles(StoredLevelData& course, const LevelData& level, const ScriptReader& scripts) {
    constexpr std::array LOOKS{"blendMode", "layer", "orderInLayer", "staticColor"};
    course.terrainTiles = Sorted(level.terrainTiles);
    course.floatingZoneTiles = Sorted(level.floatingZoneTiles);
    for (const auto& [cell, object] : level.objectTiles) {
        const Tile* tile = GetLevelCatalogue().FindTile(object->tileId);
        if (!tile) continue;
        const bool isScripted = !object->properties.GetOr("startScript", "").empty();
        if (IsPicture(*tile) && !isScripted && !scripts.AsksFor(object->entityId)) continue;
        auto copy = std::make_shared<ObjectTileData>(*object);
        copy->properties.Clear();
        for (const auto& [name, value] : object->properties) {
            const TileProperty* property = tile->FindProperty(name);
            const bool isUsual = property && property->defaultValue == value;
            const bool isLook =
                (property && property->type == TilePropertyType::COLOR) || Contains(LOOKS, name);
            if (!isUsual && !isLook) copy->properties.Set(name, value);
        }
        copy->properties = Sorted(copy->properties);
        course.objectTiles.Set(cell, std::move(copy));
    }
    course.objectTiles = Sorted(course.objectTiles);
}

// --- Levels of objects ------------------------------------------------------------------------------------

using enum RavuPrefabPropertyId;

class ObjectCourse {
public:
    ObjectCourse(const LevelData& level, const ScriptReader& scripts) : level(level), scripts(scripts) {}

    void AddTo(StoredLevelData& course) {
        for (const auto& layer : level.layers) {
            // Only where these objects are, and whether they are there at all.
            auto kept = std::make_shared<RavuLayer>();
            kept->hidden = layer->hidden;
            kept->parallaxFactor = layer->parallaxFactor;
            kept->parallaxFixedSize = layer->parallaxFixedSize;
            layers.Set(layer->id, std::move(kept));
        }
        for (const auto& [id, object] : level.objects) {
            if (Counts(*object)) Add(*object, course);
        }
        course.objects = Sorted(course.objects);
        for (const auto& [id, layer] : layers) {
            if (layer->objectIds.empty() || (!layer->hidden && layer->parallaxFactor == Vector2())) continue;
            std::ranges::sort(layer->objectIds);
            course.layers.push_back(layer);
        }
        std::ranges::sort(course.layers, {}, [](const auto& layer) { return layer->objectIds.front(); });
        course.customTerrainFriction = level.GetTerrainFriction();
        if (!hasRoundTerrain) return;
        course.customTerrainCornerRadius = level.GetTerrainCornerRadius();
        course.customTerrainRoundReflexAngles = level.GetTerrainRoundReflexAngles();
    }

private:
    bool Counts(const RavuObjectData& object) const {
        const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
        if (!prefab) return false;
        if (!object.tag.Get().empty() || scripts.AsksFor(object.id)) return true;
        const ObjectKind& kind = ObjectKinds::Get(prefab->info->type);
        if (kind.type == RavuPrefabType::SPAWN || kind.entity || !kind.touches.empty()) return true;
        const int32_t physics =
            object.GetIntProperty(PHYSICS_TYPE, prefab->GetDefaultIntValue(PHYSICS_TYPE, level));
        return PhysicsType(physics) != PhysicsType::NONE;
    }

    // With the groups around it, which say where it is.
    void Add(const RavuObjectData& object, StoredLevelData& course) {
        if (course.objects.Has(object.id)) return;
        auto copy = std::make_shared<RavuObjectData>(object);
        copy->userPrefabId = copy->userPrefabObjectId = copy->layerId = 0;
        copy->childrenIds.clear();
        copy->properties = KeptProperties(object);
        course.objects.Set(object.id, std::move(copy));
        if (const auto parent = level.GetRavuObject(object.parentId)) {
            Add(*parent, course);
        } else if (auto* layer = layers.Find(object.layerId)) {
            (*layer)->objectIds.push_back(object.id);
        }
    }

    static bool IsLook(RavuPrefabPropertyId id) {
        constexpr std::array LOOKS{FILL_MODE, PATTERN,     PATTERN_TILING,   PATTERN_OFFSET,
                                   BLENDING,  GRID_OFFSET, BORDER_THICKNESS, PATTERN_ANIMATION_SPEED};
        return GetKind(id) == RavuPropertyKind::COLOR || Contains(LOOKS, id);
    }

    RavuPropertyMap KeptProperties(const RavuObjectData& object) {
        const RavuPrefab& prefab = *GetLevelCatalogue().FindRavuPrefab(object.prefabId);
        const bool isShape = IsShape(prefab.info->type);
        const bool isRound =
            !isShape ||
            object.GetBoolProperty(ROUND_COLLIDER, prefab.GetDefaultBoolValue(ROUND_COLLIDER, level));
        hasRoundTerrain |= isRound && prefab.info->type == RavuPrefabType::TERRAIN;
        std::vector<RavuPropertyMap::Entry> kept;
        for (const RavuPropertyMap::Entry& entry : object.properties) {
            const RavuPrefabPropertyId id = entry.key;
            if (!scripts.AsksForAll() && IsLook(id)) continue;
            if (!isRound && (id == CORNER_RADIUS || id == ROUND_REFLEX_ANGLES)) continue;
            const bool hasDefault = id != PATHS && id != GRID_OFFSET;
            if (!hasDefault || !entry.value.PropertyEquals(prefab.GetDefaultValue(id, level)))
                kept.push_back(entry);
        }
        std::ranges::sort(kept, {}, &RavuPropertyMap::Entry::key);
        RavuPropertyMap properties;
        for (RavuPropertyMap::Entry& entry : kept) properties.Set(entry.key, std::move(entry.value));
        return properties;
    }

    const LevelData& level;
    const ScriptReader& scripts;
    OrderedMap<int32_t, std::shared_ptr<RavuLayer>> layers;
    bool hasRoundTerrain = false;
};

}

std::string GetCourseHash(const LevelData& level) {
    StoredLevelData course;
    course.id.clear();
    course.ravuLevel = level.ravuLevel;
    course.laps = level.laps;
    course.gravity = level.gravity;
    course.allowDirectionChange = level.allowDirectionChange;

    ScriptReader reader;
    course.scripts = level.scripts;
    course.ravuScripts = level.ravuScripts;
    course.variables = level.variables;
    for (const auto& [id, script] : course.scripts) reader.Read(*script);
    for (const auto& [id, script] : course.ravuScripts) reader.Read(*script);
    for (const auto& [id, variable] : course.variables) reader.Read(*variable);
    course.scripts = Sorted(course.scripts);
    course.ravuScripts = Sorted(course.ravuScripts);
    course.variables = Sorted(course.variables);

    AddTiles(course, level, reader);
    if (level.ravuLevel) ObjectCourse(level, reader).AddTo(course);

    LevelDataWriter writer;
    writer.Write(course);
    return ToBase64(Sha256(writer.data));
}

}
