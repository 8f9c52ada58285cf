// The level is copied without what is only looked at, in an order that no editor changes, and written as its
// file would be.
//
// Scripts can ask for any object, so all of them count where there are some.
#include "src/shared/game/CourseHash.h"

#include <algorithm>
#include <array>

#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/objects/ObjectKinds.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

namespace {

template <class Map>
Map Sorted(const Map& map) {
    const Map copy = map;  // with records of its own
    std::vector<typename Map::Entry> entries(copy.begin(), copy.end());
    std::ranges::sort(entries, {}, &Map::Entry::key);
    Map sorted;
    sorted.Reserve(entries.size());
    for (auto& [key, value] : entries) sorted.Set(key, std::move(value));
    return sorted;
}

bool IsPicture(const ObjectTileData& object) {
    const Tile* tile = GetLevelCatalogue().FindTile(object.tileId);
    return !tile || tile->prefab == "prefabs/objects/tile_image" ||
           tile->prefab == "prefabs/objects/tile_text";
}

bool IsPicture(const RavuObjectData& object, const LevelData& level) {
    using enum RavuPrefabPropertyId;
    const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
    if (!prefab) return true;
    const ObjectKind& kind = ObjectKinds::Get(prefab->info->type);
    if (kind.type == RavuPrefabType::SPAWN || kind.entity || !kind.touches.empty()) return false;
    const int32_t standard = prefab->GetDefaultIntValue(PHYSICS_TYPE, level);
    return PhysicsType(object.GetIntProperty(PHYSICS_TYPE, standard)) == PhysicsType::NONE;
}

void DropLooks(ObjectTileData& object) {
    constexpr std::array LOOKS{"blendMode", "layer", "orderInLayer", "staticColor"};
    const Tile* tile = GetLevelCatalogue().FindTile(object.tileId);
    for (const auto& [name, value] : object.properties) {
        const TileProperty* property = tile ? tile->FindProperty(name) : nullptr;
        const bool isColor = property && property->type == TilePropertyType::COLOR;
        if (isColor || Contains(LOOKS, name)) object.properties.Remove(name);
    }
    object.properties = Sorted(object.properties);
}

void DropLooks(RavuObjectData& object) {
    using enum RavuPrefabPropertyId;
    constexpr std::array LOOKS{FILL_MODE, PATTERN,     PATTERN_TILING,   PATTERN_OFFSET,
                               BLENDING,  GRID_OFFSET, BORDER_THICKNESS, PATTERN_ANIMATION_SPEED};
    const RavuPropertyMap all = std::exchange(object.properties, {});
    for (const auto& [name, id] : ENUM_ENTRIES<RavuPrefabPropertyId>) {
        const RavuPropertyValue* value = all.Find(id);
        const bool isLook = GetKind(id) == RavuPropertyKind::COLOR || Contains(LOOKS, id);
        if (value && !isLook) object.properties.Set(id, *value);
    }
}

void AddObjects(StoredLevelData& course, const LevelData& level, bool isScripted) {
    course.objects = Sorted(level.objects);
    for (const auto& [id, object] : course.objects) {
        if (!isScripted && IsPicture(*object, level)) {
            course.objects.Remove(id);
            continue;
        }
        // The groups around it only say where it is.
        const RavuTransform place = level.GetGlobalTransform(*object);
        std::tie(object->pos, object->scale, object->rotation) =
            std::tie(place.pos, place.scale, place.rotation);
        object->userPrefabId = object->userPrefabObjectId = object->layerId = 0;
        object->childrenIds.clear();
        DropLooks(*object);
    }
    for (const auto& layer : level.layers) {
        if (!layer->hidden) continue;  // what is in it isn't there
        course.layers.push_back(std::make_shared<RavuLayer>());
        course.layers.back()->objectIds = layer->objectIds;
    }
    course.customTerrainCornerRadius = level.GetTerrainCornerRadius();
    course.customTerrainRoundReflexAngles = level.GetTerrainRoundReflexAngles();
    course.customTerrainRoundCollider = level.GetTerrainRoundCollider();
    course.customTerrainFriction = level.GetTerrainFriction();
}

// Whether its author sees what is in a block.
void Unfold(const RavuScriptActionList& actions) {
    for (const auto& action : actions) {
        action->collapsed = false;
        if (const auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
            Unfold(block->actions);
        if (const auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
            Unfold(block->elseActions);
    }
}

void AddScripts(StoredLevelData& course, const LevelData& level) {
    course.scripts = Sorted(level.scripts);
    for (const auto& [id, script] : course.scripts) {
        script->name.clear();
        script->creationDate = {};
    }
    course.variables = Sorted(level.variables);
    course.ravuScripts = Sorted(level.ravuScripts);
    for (const auto& [id, script] : course.ravuScripts) {
        script->name.clear();
        Unfold(script->actions);
    }
}

}

std::string GetCourseHash(const LevelData& level) {
    StoredLevelData course;
    course.id.clear();
    course.ravuLevel = level.ravuLevel;
    course.laps = level.laps;
    course.gravity = level.gravity;
    course.allowDirectionChange = level.allowDirectionChange;
    AddScripts(course, level);
    const bool isScripted = !level.scripts.IsEmpty() || !level.ravuScripts.IsEmpty();

    course.terrainTiles = Sorted(level.terrainTiles);
    course.floatingZoneTiles = Sorted(level.floatingZoneTiles);
    course.objectTiles = Sorted(level.objectTiles);
    for (const auto& [cell, object] : course.objectTiles) {
        DropLooks(*object);
        if (!isScripted && IsPicture(*object)) course.objectTiles.Remove(cell);
    }
    AddObjects(course, level, isScripted);

    LevelDataWriter writer;
    writer.Write(course);
    return ToBase64(Sha256(writer.data));
}

}
