/*
 * Creates new levels and answers questions about a level's objects, layers and counts. The
 * factories for object levels start from NewLayeredLevel and add objects through AddToFirstLayer,
 * which keeps the layer's list and the object map in step. GetGlobalTransform and
 * GetLocalTransform both walk the chain from AncestorsOf, in opposite directions, and so undo each
 * other wherever no scale is zero.
 */
#include "src/shared/level/LevelData.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Hsv.h"
#include "engine/base/Random.h"
#include "engine/data/OrderedSet.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/level/objects/RavuPrefabType.h"

namespace Brastel {

static constexpr int32_t START_PREFAB_ID = -1356673834;
static constexpr int32_t TERRAIN_PREFAB_ID = 1078723247;
static constexpr int32_t PERFORMANCE_TEST_PREFAB_IDS[] = {113491821, -284493993};
static constexpr const char* TERRAIN_TILE_ID = "ecc180c1-2dc6-4ffd-bd14-b4e5a62e9518";
static constexpr const char* CHARACTER_TILE_ID = "5bf45133-16c0-4566-ba72-281b217cf4bc";

static_assert(
    EnumCount<RavuPrefabType>() == 30 && EnumCount<RavuPrefabPropertyId>() == 85 &&
        EnumCount<RavuScriptActivationType>() == 44 && EnumCount<RavuScriptActionType>() == 53 &&
        EnumCount<RavuValueType>() == 197 && EnumCount<EasingType>() == 19 &&
        EnumCount<GameScriptActionType>() == 28,
    "older games can't read a level with the new kind: raise SERIALIZATION_VERSION, then the count here");

// Only a level made from scratch gets a new id; a copy keeps that of its source.
StoredLevelData::StoredLevelData() : id(Random::Guid()) {}
StoredLevelData::StoredLevelData(const StoredLevelData&) = default;
StoredLevelData& StoredLevelData::operator=(const StoredLevelData&) = default;
StoredLevelData::~StoredLevelData() = default;

LevelData::LevelData() = default;
// Only the stored part is handed on. The names, skins and medal time start from their defaults
// again, such as "default" for authorSkin.
LevelData::LevelData(const LevelData& source) : StoredLevelData(source) {}
LevelData::~LevelData() = default;

std::shared_ptr<LevelData> LevelData::NewLevel() {
    auto level = std::make_shared<LevelData>();
    for (int32_t x = 0; x <= 2; ++x) {
        // Three by three tiles, with the top row at y 0; the character at (1, 1) stands above the
        // middle one.
        for (int32_t y = -2; y <= 0; ++y) level->terrainTiles.Set({x, y}, GenericTileData(TERRAIN_TILE_ID));
    }
    auto character = std::make_shared<ObjectTileData>();
    character->tileId = CHARACTER_TILE_ID;
    character->entityId = 1;
    level->objectTiles.Set({1, 1}, character);
    return level;
}

static std::shared_ptr<RavuObjectData> NewObject(int32_t id, int32_t prefabId, Vector2 pos) {
    auto object = std::make_shared<RavuObjectData>();
    object->id = id;
    object->prefabId = prefabId;
    object->pos = pos;
    object->scale = {1, 1};
    // Must be the id of the layer that AddToFirstLayer uses, which NewLayeredLevel numbers 1.
    object->layerId = 1;
    return object;
}

// An object level with an active background layer 1 and a foreground layer 2.
static std::shared_ptr<LevelData> NewLayeredLevel() {
    auto level = std::make_shared<LevelData>();
    level->ravuLevel = true;
    for (int32_t id : {1, 2}) {
        auto layer = std::make_shared<RavuLayer>();
        layer->id = id;
        layer->active = id == 1;
        layer->sortingLayer = id == 1 ? ObjectSortingLayer::BACKGROUND : ObjectSortingLayer::FOREGROUND;
        level->layers.push_back(layer);
    }
    return level;
}

static void AddToFirstLayer(LevelData& level, const std::shared_ptr<RavuObjectData>& object) {
    // An object is entered twice, by id in its layer and as a record in the map; both must agree.
    level.layers.front()->objectIds.push_back(object->id);
    level.objects.Set(object->id, object);
}

std::shared_ptr<LevelData> LevelData::NewRavuLevel() {
    std::shared_ptr<LevelData> level = NewLayeredLevel();
    AddToFirstLayer(*level, NewObject(1, START_PREFAB_ID, {0.5f, 2.5f}));

    auto ground = NewObject(2, TERRAIN_PREFAB_ID, {0.5f, 0.5f});
    const std::vector<Vector2> square = {{-1.5f, -1.5f}, {1.5f, -1.5f}, {1.5f, 1.5f}, {-1.5f, 1.5f}};
    // A list with a single path of four corners. Taken around the position (0.5, 0.5), the square
    // reaches from -1 to 2 both ways, so the start at y 2.5 is half a unit above it.
    const VectorListsPtr paths = std::make_shared<std::vector<std::vector<Vector2>>>(1, square);
    ground->properties.Set(RavuPrefabPropertyId::PATHS, RavuPropertyValue::VectorLists(paths));
    AddToFirstLayer(*level, ground);
    return level;
}

std::shared_ptr<LevelData> LevelData::NewRavuPerformanceTestLevel(
    int32_t count, bool shuffle, float spacing) {
    std::shared_ptr<LevelData> level = NewLayeredLevel();
    // Rounded down to a full square: a count of 10 gives a side of 3 and thus 9 objects. Zero or
    // less still gives one object.
    const int32_t side = std::max(1, static_cast<int32_t>(std::sqrt(static_cast<float>(std::max(count, 0)))));
    std::vector<Vector2> cells;
    for (int32_t y = 0; y < side; ++y) {
        for (int32_t x = 0; x < side; ++x) cells.push_back(Vector2(x, y));
    }
    // The places stay the same; what changes is which object gets which id and comes first in the
    // map.
    if (shuffle) cells = Random::Shuffled(std::move(cells));

    // With a side of 3 and a spacing of 2, size is 6 and the cells lie at -3, -1 and 1.
    const float size = side * spacing, start = -size / 2, step = size / side;
    for (Vector2 cell : cells) {
        const Vector2 pos(start + step * cell.x, start + step * cell.y);
        const int32_t prefabId = PERFORMANCE_TEST_PREFAB_IDS[Random::Int(0, 2)];
        // Ids run from 1 and stay unique because each object is added before the next one is
        // counted.
        auto object = NewObject(static_cast<int32_t>(level->objects.Count()) + 1, prefabId, pos);
        const Color color = ToColor({Random::Float(0, 1), Random::Float(0, 1), Random::Float(0, 1)});
        object->properties.Set(RavuPrefabPropertyId::COLOR, RavuPropertyValue::Color(color));
        AddToFirstLayer(*level, object);
    }
    return level;
}

std::shared_ptr<RavuObjectData> LevelData::GetRavuObject(int32_t objectId) const {
    const auto* object = objects.Find(objectId);
    // The level's own record, not a copy: changes to it change the level.
    return object ? *object : nullptr;
}

std::shared_ptr<RavuLayer> LevelData::GetRavuLayer(int32_t layerId) const {
    const auto found = std::ranges::find(layers, layerId, [](const auto& layer) { return layer->id; });
    return found == layers.end() ? nullptr : *found;
}

std::shared_ptr<RavuLayer> LevelData::GetActiveRavuLayer() const {
    // If several layers are active, the first one counts.
    const auto found = std::ranges::find_if(layers, [](const auto& layer) { return layer->active; });
    return found == layers.end() ? nullptr : *found;
}

int32_t LevelData::GetObjectCount() const {
    // One sum serves both kinds of level, since each leaves the containers of the other empty.
    return static_cast<int32_t>(
        underDecorationTiles.Count() + backgroundDecorationTiles.Count() + terrainTiles.Count() +
        floatingZoneTiles.Count() + objectTiles.Count() + foregroundDecorationTiles.Count() +
        objects.Count());
}

int32_t LevelData::GetScriptCount() const {
    return static_cast<int32_t>(scripts.Count() + ravuScripts.Count());
}

bool LevelData::AllLayersHidden() const {
    // all_of is true for an empty list, hence the first test.
    return !layers.empty() && std::ranges::all_of(layers, [](const auto& layer) { return layer->hidden; });
}

bool LevelData::AllLayersLocked() const {
    return !layers.empty() && std::ranges::all_of(layers, [](const auto& layer) { return layer->locked; });
}

MedalType LevelData::GetMedalType(int64_t time) const { return FindMedal(time, championMedalTime); }

// From the object's parent up to the root. Stops at an unknown parent and at one that comes a second time:
// levels from strangers may hold both.
static std::vector<const RavuObjectData*> AncestorsOf(const LevelData& level, const RavuObjectData& object) {
    std::vector<const RavuObjectData*> ancestors;
    // The object itself counts as visited. If 5 has the parent 7 and 7 has the parent 5, the
    // result is just 7. A parentId of 0 means the root.
    OrderedSet<int32_t> visited = {object.id};
    for (int32_t id = object.parentId; id != 0 && visited.Add(id);) {
        const auto* parent = level.objects.Find(id);
        if (!parent) break;
        ancestors.push_back(parent->get());
        id = (*parent)->parentId;
    }
    return ancestors;
}

RavuTransform LevelData::GetGlobalTransform(const RavuObjectData& object) const {
    RavuTransform result{object.pos, object.scale, object.rotation};
    for (const RavuObjectData* ancestor : AncestorsOf(*this, object)) {
        // Nearest parent first, and for each one scale, then turn, then move. The position (1, 0)
        // under a parent at (10, 0) with scale 2 and a turn of 180 degrees becomes (2, 0), then
        // (-2, 0), then (8, 0).
        result.pos = Rotated(result.pos * ancestor->scale, ancestor->rotation) + ancestor->pos;
        result.scale = result.scale * ancestor->scale;
        result.rotation += ancestor->rotation;
    }
    return result;
}

// Of the object only its id and chain of parents matter; its own position, scale and rotation
// aren't read. It can thus be asked where an object has to go before it is moved.
RavuTransform LevelData::GetLocalTransform(const RavuObjectData& object, const RavuTransform& global) const {
    // What an ancestor has squeezed to nothing can't be stretched back.
    const auto divide = [](Vector2 v, Vector2 scale) {
        // An axis with scale 0 passes through unchanged instead of becoming infinite: (3, 4)
        // divided by (0, 2) gives (3, 2).
        return Vector2(scale.x == 0 ? v.x : v.x / scale.x, scale.y == 0 ? v.y : v.y / scale.y);
    };
    RavuTransform result = global;
    const std::vector<const RavuObjectData*> ancestors = AncestorsOf(*this, object);
    // From the root down, undoing each step in reverse: move, turn, scale. The (8, 0) from the
    // example above becomes (-2, 0), then (2, 0), then (1, 0) again.
    for (auto ancestor = ancestors.rbegin(); ancestor != ancestors.rend(); ++ancestor) {
        result.pos =
            divide(Rotated(result.pos - (*ancestor)->pos, -(*ancestor)->rotation), (*ancestor)->scale);
        result.rotation -= (*ancestor)->rotation;
        result.scale = divide(result.scale, (*ancestor)->scale);
    }
    return result;
}

}
