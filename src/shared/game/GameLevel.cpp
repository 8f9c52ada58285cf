// Turns a level into what the game simulates.
//
// Levels come from strangers: whatever can't be made is logged and left out, and the rest plays on.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/physics/CellCollider.h"
#include "engine/renderers/DrawList.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SortingGroup.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/renderers/TextShape.h"
#include "engine/renderers/TileMap.h"
#include "engine/renderers/TrailRenderer.h"
#include "src/shared/game/GameParts.h"
#include "src/shared/game/IEntityView.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Hazards.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/objects/ObjectKinds.h"
#include "src/shared/graphics/BackWall.h"
#include "src/shared/graphics/GroundOutline.h"
#include "src/shared/graphics/GroundRelief.h"
#include "src/shared/graphics/LayerNames.h"
#include "src/shared/graphics/Parallax.h"
#include "src/shared/graphics/TileGround.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/ObjectLinks.h"

namespace Brastel {

namespace {

// Deeper groups than anybody builds; a level's ids may form a circle.
constexpr int MAX_OBJECT_DEPTH = 64;

// Cells are named by their lower corner, so the center is half a tile further: cell (2, -1) gives
// (2.5, -0.5) times TILE_SIZE.
Vector2 CellCenter(Vector2Int cell) {
    return {Game::TILE_SIZE.x * (float(cell.x) + 0.5f), Game::TILE_SIZE.y * (float(cell.y) + 0.5f)};
}

// Throws instead of returning null. The loading calls it inside Try, so an unknown id costs the
// level that one tile.
const Tile& FindTile(const std::string& id) {
    if (const Tile* tile = GetLevelCatalogue().FindTile(id)) return *tile;
    throw MissingValueError("there is no tile " + id);
}

std::shared_ptr<const RavuPrefab> FindPrefab(int32_t id) {
    if (auto* prefab = GetLevelCatalogue().ravuPrefabs.Find(id)) return *prefab;
    throw MissingValueError("there is no object template " + std::to_string(id));
}

// The pictures of one map's tiles, looked up once for each kind.
class TileSprites {
public:
    explicit TileSprites(std::string Tile::* address) : address(address) {}

    // Null for a tile that doesn't go into this map.
    std::shared_ptr<const Sprite> Find(const Tile& tile) {
        // Null is remembered as well, so a tile without a picture for this map is answered from
        // here the next time. A failed load throws before anything is stored, and the next cell
        // with that tile tries again.
        if (std::shared_ptr<const Sprite>* known = sprites.Find(&tile)) return *known;
        const std::string& from = tile.*address;
        std::shared_ptr<const Sprite> sprite = from.empty() ? nullptr : Content::Current().Get<Sprite>(from);
        sprites.Set(&tile, sprite);
        return sprite;
    }

private:
    std::string Tile::* address;
    OrderedMap<const Tile*, std::shared_ptr<const Sprite>> sprites;
};

// The open halves of slopes that lie in floating air. It carries by whole cells, which whoever is on a slope
// always touches, and is seen up to the ground.
Paths CornersAtSlopes(const Ref<TileMap>& zone, const Ref<TileMap>& ground, const TileLayer& tiles) {
    // Each corner is a slope's triangle turned by half a circle around the center of its cell,
    // which gives the other half of the square. It is made where the ground has a slope, the zone
    // has no tile, and the zone goes on at both open sides.
    Paths corners;
    if (!zone || !ground) return corners;
    for (const auto& [cell, tile] : tiles) {
        const Sprite* sprite = ground->Tile(cell);
        if (!sprite || zone->Tile(cell)) continue;
        for (const std::vector<Vector2>& outline : sprite->Outlines()) {
            // Slopes are the outlines with three points; whole cells and other shapes leave no
            // half open.
            if (outline.size() != 3) continue;
            // The points are relative to the center of the cell, so the signs of their sum tell
            // the solid side. For (-0.5, -0.5), (0.5, -0.5), (-0.5, 0.5) the sum is (-0.5, -0.5):
            // the solid half is at the lower left, and the open sides are right (x + 1) and up (y
            // + 1).
            const Vector2 solid = outline[0] + outline[1] + outline[2];  // where its right angle lies
            const Vector2Int beside{cell.x + (solid.x < 0 ? 1 : -1), cell.y};
            const Vector2Int across{cell.x, cell.y + (solid.y < 0 ? 1 : -1)};
            if (!zone->Tile(beside) || !zone->Tile(across)) continue;
            Path& corner = corners.emplace_back();
            // Subtracting mirrors the point through the center: the lower left corner (-0.5, -0.5)
            // becomes the upper right one.
            for (Vector2 point : outline) corner.push_back(CellCenter(cell) - point);
        }
    }
    return corners;
}

// Gives the collider of a map, if it has one, the shapes of the tiles in it; and what shows them as a whole,
// with corners that don't belong to the collider.
void BuildTileCollider(const Ref<TileMap>& map, const TileLayer& tiles, const Paths& corners = {}) {
    // A map without a CellCollider is left as it is, including its TileGround and BackWall.
    auto* collider = map ? map->object->Get<CellCollider>() : nullptr;
    if (!collider) return;
    std::vector<Vector2Int> cells;
    Paths slopes;
    for (const auto& [cell, tile] : tiles) {
        // The list may hold tiles that went into another map, as terrain and ice share one. What
        // counts is whether this map has a picture in the cell.
        const Sprite* sprite = map->Tile(cell);
        if (!sprite) continue;
        for (const std::vector<Vector2>& outline : sprite->Outlines()) {
            // Full squares are handed over as cells, and everything else as an outline of its own.
            // A sprite with several outlines can add to both.
            if (GroundOutline::IsWholeCell(outline)) {
                cells.push_back(cell);
                continue;
            }
            Path& slope = slopes.emplace_back(outline);
            // Moves the outline from around the center of its cell to the coordinates of the map:
            // (-0.5, -0.5) in cell (3, 2) becomes (3, 2).
            for (Vector2& point : slope) point = point + Vector2{float(cell.x) + 0.5f, float(cell.y) + 0.5f};
        }
    }
    if (auto* ground = map->object->Get<TileGround>()) {
        // A copy, because the collider takes the slopes further down. The corners are added to the
        // copy alone, so they are seen but don't collide.
        Paths seen = slopes;
        seen.insert(seen.end(), corners.begin(), corners.end());
        ground->SetShape(cells, std::move(seen));
    }
    if (auto* wall = map->object->Get<BackWall>()) wall->SetShape(cells);
    // The lists are moved away here, so whatever else reads them has to come before.
    collider->SetCells(std::move(cells));
    collider->SetSlopes(std::move(slopes));
}

}

std::array<TileMap*, 6> Game::TileMaps() const {
    return {underDecorationTilemap.Get(), backgroundDecorationTilemap.Get(),
            terrainTilemap.Get(),         iceTilemap.Get(),
            floatingZoneTilemap.Get(),    foregroundDecorationTilemap.Get()};
}

// Loads in an order that later steps rely on: the theme before the tiles, all objects before the
// bounds, and the entities' Initialize at the end. Single failures don't stop it; the result is
// false if anything was left out. FindObject and UpdateBounds read levelData and not the argument,
// so levelData has to be set before the call.
bool Game::LoadLevelData(const LevelData& level) {
    parts->isLoadComplete = true;
    UpdateLevelProperties(level);
    UpdateTheme(level);
    LoadTiles(level);

    int32_t order = 0;
    ObjectSortingLayer last = ObjectSortingLayer::BACKGROUND;
    for (const std::shared_ptr<RavuLayer>& layer : level.layers) {
        // Depth is counted on through neighboring layers of one sortingLayer and starts again with
        // the next. If two such layers hold 3 and 2 plain objects, these get the orders 0 to 2 and
        // 3 to 4; a layer that follows with another sortingLayer begins at 0.
        if (layer->sortingLayer != last) order = 0;
        last = layer->sortingLayer;
        Try("a layer", [&] { LoadRavuLayer(layer, order); });
    }
    for (const auto& [id, script] : level.ravuScripts) LoadRavuScript(script);
    for (const auto& [id, variable] : level.variables) LoadVariable(variable);

    // What was deleted may still be linked: whoever got its number would take over its role.
    const ObjectLinks links(level);
    // In a ravuLevel the linked ids are kept out of the numbers for new objects, otherwise out of
    // those for tile entities.
    int32_t& next = level.ravuLevel ? nextObjectId : parts->nextEntityId;
    for (int32_t id : links.objects) Parts::KeepFree(next, id);
    for (int32_t id : links.layers) Parts::KeepFree(nextLayerId, id);

    UpdateBounds();
    ResetParticleSystems();
    // Goes by index and asks for the size each time, so the loop stays valid if an Initialize adds
    // entities. Those of objects had their first Initialize in AddRavuObject, when the rest of the
    // level wasn't there yet.
    for (size_t n = 0; n < entities.size(); ++n) {
        Entity& entity = *entities[n];
        Try("an entity", [&] {
            entity.Initialize(*this);
            // Objects were placed by InitializeRavuObjectTransform; entities of tiles have their
            // place in pos and still need to be put there.
            if (!entity.ravuObject) entity.InitializeTransform();
        });
    }
    return parts->isLoadComplete;
}

// Runs one piece of the loading. When it fails, the level goes on without it.
bool Game::Try(std::string_view what, const std::function<void()>& work) {
    // Catches whatever is thrown but undoes nothing: work that needs cleaning up has to do it
    // before it throws. The flag stays false until the next LoadLevelData, which reports it as its
    // result.
    try {
        work();
        return true;
    } catch (...) {
        Log::Error("the level lacks " + std::string(what) + ": " + Log::CurrentException());
        parts->isLoadComplete = false;
        return false;
    }
}

void Game::LoadTiles(const LevelData& level) {
    auto fill = [this](const Ref<TileMap>& map, const TileLayer& tiles, std::string Tile::* address) {
        TileSprites sprites(address);
        for (const auto& [cell, data] : tiles) {
            // The sprite is null for a tile that has no picture for this map, and the colliders
            // then skip the cell.
            Try("a tile",
                [&, &cell = cell, &data = data] { map->SetTile(cell, sprites.Find(FindTile(data.tileId))); });
        }
    };
    fill(underDecorationTilemap, level.underDecorationTiles, &Tile::decorationTile);
    fill(backgroundDecorationTilemap, level.backgroundDecorationTiles, &Tile::decorationTile);
    TileSprites terrain(&Tile::tile), ice(&Tile::iceTile);
    for (const auto& [cell, data] : level.terrainTiles) {
        Try("a tile", [&, &cell = cell, &data = data] {
            const Tile& tile = FindTile(data.tileId);
            // Ice goes first: a tile with an iceTile is put into the ice map alone, even if it has
            // a terrain picture too.
            if (auto sprite = ice.Find(tile)) {
                iceTilemap->SetTile(cell, sprite);
            } else {
                terrainTilemap->SetTile(cell, terrain.Find(tile));
            }
        });
    }
    fill(floatingZoneTilemap, level.floatingZoneTiles, &Tile::floatingZoneTile);
    for (const auto& [cell, data] : level.objectTiles) {
        Try("an object tile", [&, &cell = cell, &data = data] {
            MakeTileEntity(FindTile(data->tileId), cell, data);
            // Comes after the entity was made, so a tile that fails here doesn't reserve its id.
            Parts::KeepFree(parts->nextEntityId, data->entityId);
        });
    }
    fill(foregroundDecorationTilemap, level.foregroundDecorationTiles, &Tile::decorationTile);
    // Has to wait for all the maps and object tiles: the corners need terrain, ice and floating
    // zones together, and the ground wants the cells of the entities.
    BuildTileColliders();
}

void Game::BuildTileColliders() {
    // Stands in while no level is set. It is static because terrain below keeps a reference to it.
    static const TileLayer NONE;
    const TileLayer& terrain = levelData ? levelData->terrainTiles : NONE;
    BuildTileCollider(terrainTilemap, terrain);
    // The same list as for the terrain; each of the two maps picks out the cells it has a picture
    // for.
    BuildTileCollider(iceTilemap, terrain);
    // Slopes of terrain and of ice can both border on floating air, so the corners of both are
    // collected for the one zone map.
    Paths corners = CornersAtSlopes(floatingZoneTilemap, terrainTilemap, terrain);
    std::ranges::move(CornersAtSlopes(floatingZoneTilemap, iceTilemap, terrain), std::back_inserter(corners));
    BuildTileCollider(floatingZoneTilemap, levelData ? levelData->floatingZoneTiles : NONE, corners);
    if (auto* ground = terrainTilemap ? terrainTilemap->object->Get<TileGround>() : nullptr) {
        std::vector<Vector2Int> objects, spiked;
        for (const Entity* entity : entities) {
            // Texts, pictures, marks and areas may be anywhere.
            const bool isArea = dynamic_cast<const TriggerEntity*>(entity) != nullptr;
            // Areas have colliders as well, but don't count as something standing on the ground.
            // Spikes with a collider are in both lists.
            if (!isArea && entity->object->GetInTree<Collider>(true)) objects.push_back(entity->gridPos);
            if (dynamic_cast<const SpikeEntity*>(entity)) spiked.push_back(entity->gridPos);
        }
        ground->SetObjects(std::move(objects));
        ground->SetSpikes(std::move(spiked));
    }
}

// Makes the entity and lists it, but leaves Initialize and InitializeTransform to the caller:
// AddTileEntity calls them at once, LoadLevelData when everything else is loaded. The data must
// not be null.
Entity* Game::MakeTileEntity(const Tile& tile, Vector2Int cell, std::shared_ptr<const ObjectTileData> data) {
    auto source = Content::Current().Get<Template>(tile.prefab);
    Object* made = source->Instantiate(*entityContainer);
    auto* entity = made->GetInTree<Entity>(true);
    if (!entity) {
        // The instance already hangs in entityContainer. Without this it would stay in the scene,
        // where no entity leads to it.
        made->Destroy();
        throw MissingValueError("the template " + tile.prefab + " holds no entity");
    }
    entity->gridPos = cell;
    entity->pos = CellCenter(cell) + data->offset;
    entities.push_back(entity);
    // A failure in the properties is logged and the entity stays, with what it had read up to
    // then.
    Try("the properties of a tile", [&] { entity->LoadTileData(tile, data); });
    return entity;
}

void Game::UpdateTheme(const LevelData& level) {
    if (terrainTilemap) terrainTilemap->SetColor(level.GetTerrainColor());
    if (auto* ground = terrainTilemap ? terrainTilemap->object->Get<TileGround>() : nullptr) {
        ground->SetColor(level.GetTerrainColor());
        ground->SetBorderColor(level.GetTerrainBorderColor());
        ground->SetTheme(GroundTheme::NameOf(level));
        // The wall is added here if there is none. BuildTileCollider just looks for it, which is
        // why LoadLevelData calls this before LoadTiles.
        terrainTilemap->object->GetOrAdd<BackWall>()->SetTheme(GroundTheme::NameOf(level));
    }
    // Objects made of terrain are set up again in full, for callers that change the theme of a
    // loaded level. Those whose transform is gone are skipped.
    for (RavuObjectRef* terrain : GetRavuObjectsWithPrefabType(RavuPrefabType::TERRAIN)) {
        if (terrain->transform) InitializeRavuObjectProperties(*terrain, RavuObjectUpdate::ALL);
    }
}

// --- Layers and objects

RavuLayerRef* Game::AddRavuLayer(std::shared_ptr<RavuLayer> layer) {
    RavuLayerRef& ref = MakeLayerRef(std::move(layer));
    ref.transform = Object::Make(*object, "Layer" + std::to_string(ref.id));
    InitializeRavuLayer(ref);
    return &ref;
}

// Can be repeated after a change of the layer: activity, position and scale are set anew, and the
// parallax is added, updated or removed to match.
void Game::InitializeRavuLayer(RavuLayerRef& layer) {
    Object& root = *layer.transform;
    root.SetActive(!layer.layer->hidden);
    root.SetPosition(Vector3{});
    root.SetLocalScale(Vector3{1, 1, 1});
    if (layer.layer->parallaxFactor == Vector2{}) {
        if (layer.parallax) layer.parallax->Destroy();
        // Cleared so that a factor set later adds a new component instead of using the destroyed
        // one.
        layer.parallax = nullptr;
        return;
    }
    if (!layer.parallax) layer.parallax = root.Add<GameParallax>();
    layer.parallax->Initialize(camera, layer.layer->parallaxFactor, layer.layer->parallaxFixedSize);
}

// The order is shared with the caller, so the next layer can go on where this one ended. An object
// that fails is skipped with all its children, and the others still load.
RavuLayerRef* Game::LoadRavuLayer(std::shared_ptr<RavuLayer> layer, int32_t& order) {
    RavuLayerRef* ref = AddRavuLayer(layer);
    Parts::KeepFree(nextLayerId, layer->id);
    for (int32_t id : layer->objectIds) {
        Try("an object", [&] { LoadRavuObjectHierarchy(FindObject(id), *layer, *ref->transform, order); });
    }
    return ref;
}

std::shared_ptr<RavuObjectData> Game::FindObject(int32_t id) const {
    if (auto data = levelData->GetRavuObject(id)) return data;
    throw MissingValueError("there is no object " + std::to_string(id));
}

void Game::RemoveRavuLayer(int32_t layerId) {
    RavuLayerRef* layer = GetRavuLayer(layerId);
    if (!layer) return;
    if (layer->transform) {
        // Has to come before Destroy: which entities belong to the layer is found through their
        // objects.
        DropEntitiesIn(*layer->transform);
        layer->transform->Destroy();
    }
    ravuLayers.Remove(layerId);
}

// Loads an object and then, recursively, its children. A failed child is left out while its parent
// stays; a failure of the object itself goes up to the Try of whoever asked for it.
RavuObjectRef* Game::LoadRavuObjectHierarchy(
    std::shared_ptr<RavuObjectData> data, const RavuLayer& layer, Object& parent, int32_t& order) {
    RavuObjectRef* known = GetRavuObject(data->id);
    // A ref whose transform is gone may be loaded again. The object is registered before its
    // children are loaded, so one that lists itself among its descendants is stopped here too.
    if (known && known->transform) throw InvalidDataError("an object is in the level twice");
    // Objects of a layer start at depth 0, so 64 levels are loaded and the one below them is
    // refused.
    if (parts->loadingDepth >= MAX_OBJECT_DEPTH) throw InvalidDataError("objects are nested too deep");

    std::shared_ptr<const RavuPrefab> prefab = FindPrefab(data->prefabId);
    bool isGroup = prefab->info->type == RavuPrefabType::GROUP;
    // A group lies at 0 and uses up no order, so its children are counted as if they stood in the
    // layer: with order at 4, a group of two gives them 4 and 5, and the next object gets 6.
    RavuObjectRef* ref = AddRavuObject(data, prefab, &layer, parent, isGroup ? 0 : GetZPos(order));
    if (!isGroup) ++order;
    Parts::KeepFree(nextObjectId, data->id);

    ++parts->loadingDepth;
    for (int32_t childId : data->childrenIds) {
        Try("an object", [&] {
            RavuObjectRef* child =
                LoadRavuObjectHierarchy(FindObject(childId), layer, *ref->transform, order);
            // The child has collected those of its own children by now, so an object ends up with
            // the renderers of everything below it.
            ref->renderers.insert(ref->renderers.end(), child->renderers.begin(), child->renderers.end());
        });
    }
    // Reached even if a child fails, because Try catches what it throws. The depth would otherwise
    // stay too high for the rest of the level.
    --parts->loadingDepth;
    return ref;
}

// Builds one object without its children: makes the template, sorts its renderers, registers its
// entity, then sets transform, properties and entity in this order, as Initialize may read what
// the others set. Either all of it succeeds, or the object is removed again and the exception goes
// on.
RavuObjectRef* Game::AddRavuObject(
    std::shared_ptr<RavuObjectData> data, std::shared_ptr<const RavuPrefab> prefab, const RavuLayer* layer,
    Object& parent, float zPos) {
    // Read now, because prefab is moved into the ref below; later code has to use ref.prefab.
    RavuPrefabType type = prefab->info->type;
    Object* made = Content::Current().Get<Template>(prefab->prefab)->InstantiateInactive(parent);

    RavuObjectRef& ref = MakeObjectRef(std::move(data), std::move(prefab), *made);
    std::vector<Renderer*> renderers;
    made->CollectInTree(renderers, true);
    for (Renderer* renderer : renderers) {
        // Renderers with this tag stay out of the ref, so they keep the sorting layer of the
        // template, are not recolored by SetUpKiller and don't stretch the level.
        if (renderer->object->tag != "ExcludeRenderer") ref.renderers.push_back(renderer);
    }
    // Without a layer, as for the character, the sorting layers of the template stay.
    if (layer) {
        SortingLayer sortingLayer = SortingLayer::Named(GetLayerName(layer->sortingLayer));
        for (const Ref<Renderer>& renderer : ref.renderers) renderer->SetSortingLayer(sortingLayer);
        std::vector<SortingGroup*> groups;
        made->CollectInTree(groups, true);
        for (SortingGroup* group : groups) group->SetSortingLayer(sortingLayer);
    }

    try {
        Entity* entity = nullptr;
        if (ObjectKinds::Get(type).entity) {
            entity = made->GetInTree<Entity>(true);
            if (!entity) throw MissingValueError("the template " + ref.prefab->prefab + " holds no entity");
            ref.entity = entity;
            ref.entityView = made->GetInTree<IEntityView>(true);
            entity->objectRef = &ref;
            entity->id = ref.id;
            entity->ravuObject = true;
            // Listed before the steps that can fail; RemoveRavuObject takes it out again through
            // DropEntitiesIn.
            entities.push_back(entity);
        }
        InitializeRavuObjectTransform(ref, zPos);
        InitializeRavuObjectProperties(ref, RavuObjectUpdate::ALL);
        if (entity) entity->Initialize(*this);
    } catch (...) {
        RemoveRavuObject(ref.id);
        throw;
    }
    return &ref;
}

// Null for an unknown id, otherwise the ref that was removed. It is still used after DropObject,
// and its entities leave the list while their objects can still be asked where they are.
RavuObjectRef* Game::RemoveRavuObject(int32_t objectId) {
    RavuObjectRef* ref = GetRavuObject(objectId);
    if (!ref) return nullptr;
    DropObject(*ref);
    if (ref->transform) {
        DropEntitiesIn(*ref->transform);
        ref->transform->Destroy();
    }
    return ref;
}

void Game::DropEntitiesIn(const Object& removed) {
    std::erase_if(entities, [&](const Entity* entity) { return entity->object->IsInside(removed); });
}

// Null if the level has no spawn, while a missing template of a character is an error. The
// character becomes an object without a layer, directly below the game's object.
CharacterEntity* Game::SpawnCharacter() {
    RavuObjectRef* spawn = GetRavuObjectWithPrefabType(RavuPrefabType::SPAWN);
    if (!spawn || !spawn->transform) return nullptr;
    const auto& prefabs = GetLevelCatalogue().ravuPrefabs;
    auto found = std::find_if(prefabs.begin(), prefabs.end(), [](const auto& entry) {
        return entry.value->info->type == RavuPrefabType::CHARACTER;
    });
    if (found == prefabs.end()) throw MissingValueError("there is no template of a character");

    auto data = std::make_shared<RavuObjectData>();
    data->id = GetNextRavuObjectId();
    data->prefabId = found->value->id;
    data->pos = spawn->transform->Position().XY();
    data->scale = {1, 1};
    // A spawn whose template is mirrored makes the character face left. Otherwise the property
    // stays unset.
    if (spawn->prefab->scale.x < 0) {
        data->properties.Set(RavuPrefabPropertyId::DIRECTION, RavuPropertyValue::Int(-1));
    }
    RavuObjectRef* ref = AddRavuObject(data, found->value, nullptr, *object, 0);
    startObjects.push_back(ref);

    auto* character = dynamic_cast<CharacterEntity*>(ref->entity.Get());
    if (!character) throw MissingValueError("the template of the character holds none");
    character->pos = data->pos;
    character->scale = data->scale;
    character->rotation = data->rotation;
    character->ravuObject = false;  // the game steps it
    // AddRavuObject has initialized it as an object of the level. That is repeated now that
    // ravuObject is off and its place is set, followed by InitializeTransform as for other
    // entities that aren't objects.
    character->Initialize(*this);
    character->InitializeTransform();
    PlaceView();
    return character;
}

// Triggers with the tag go before points with it, wherever they are in the list; among equals the
// first one counts. With neither, the position is (0, 0) and the result false.
bool Game::TryGetSpawnPoint(Vector2& position) const {
    static constexpr std::string_view TAG = "itemSpawn";
    for (const Entity* entity : entities) {
        auto* trigger = dynamic_cast<const TriggerEntity*>(entity);
        if (!trigger || trigger->triggerTag != TAG) continue;
        position = trigger->pos;
        return true;
    }
    for (const Entity* entity : entities) {
        auto* point = dynamic_cast<const PointEntity*>(entity);
        if (!point || point->pointTag != TAG) continue;
        position = point->pos;
        return true;
    }
    position = {};
    return false;
}

// --- Bounds and backgrounds

namespace {

// What lies where nobody can get to doesn't stretch a level.
Bounds Reachable(const Bounds& bounds) {
    constexpr float FARTHEST = 50000;  // physics reach twice as far
    auto isReachable = [](Vector3 p) { return std::abs(p.x) <= FARTHEST && std::abs(p.y) <= FARTHEST; };
    // One corner too far out drops the whole box: from x = 49990 to 50010 it counts for nothing,
    // rather than up to 50000. Coordinates that aren't numbers fail the comparisons and are
    // dropped too.
    return isReachable(bounds.min) && isReachable(bounds.max) ? bounds : Bounds();
}

// Where a renderer may stretch a level to. The kill zone hangs on the bounds, so what differs from run to run
// or between devices may not: particles, trails, and texts, whose letters come from the fonts that are there.
Bounds LastingBounds(const Renderer& renderer) {
    if (dynamic_cast<const ParticleSystem*>(&renderer) || dynamic_cast<const TrailRenderer*>(&renderer) ||
        dynamic_cast<const TextShape*>(&renderer)) {
        return {};
    }
    return Reachable(renderer.WorldBounds());
}

// The box that its author gave a text.
Bounds TextBounds(const RavuObjectRef& text, const LevelData& level) {
    if (!text.transform || text.transform->Children().empty()) return {};
    // The box lies around the origin of the first child: 6 by 2 gives the corners (-3, -1) and (3,
    // 1), which its world matrix then moves, turns and scales.
    Vector2 half = Vector2(
                       text.GetFloatProperty(RavuPrefabPropertyId::WIDTH, level),
                       text.GetFloatProperty(RavuPrefabPropertyId::HEIGHT, level)) *
                   0.5f;
    const Object& visual = *text.transform->Children().front();
    return Reachable(Transformed({Vector3(-half), Vector3(half)}, visual.WorldMatrix()));
}

}

// Bounds come from the tiles of the level data, the renderers of the objects and the boxes of
// texts. Changes to these count once it is called again.
void Game::UpdateBounds() {
    Bounds bounds;
    auto add = [&bounds](const auto& tiles) {
        for (const auto& [cell, tile] : tiles) {
            Vector2 center = CellCenter(cell), half = TILE_SIZE * 0.5f;
            bounds.Add(Bounds(Vector3(center - half), Vector3(center + half)));
        }
    };
    add(levelData->underDecorationTiles);
    add(levelData->backgroundDecorationTiles);
    add(levelData->terrainTiles);
    add(levelData->floatingZoneTiles);
    add(levelData->objectTiles);
    add(levelData->foregroundDecorationTiles);
    for (const auto& [id, ref] : ravuObjects) {
        for (const Ref<Renderer>& renderer : ref->renderers) {
            // A renderer may have been destroyed since it was collected.
            if (renderer) bounds.Add(LastingBounds(*renderer));
        }
        if (ref->prefab->info->type == RavuPrefabType::TEXT) bounds.Add(TextBounds(*ref, *levelData));
    }
    // Set even if nothing was added, so that an empty level gets its margins and a kill zone too.
    bounds.empty = false;
    // Content from (0, 0) to (10, 5) gives bounds from (-1, -20) to (11, 35).
    bounds.min = bounds.min - Vector3{1, 20, 0};
    bounds.max = bounds.max + Vector3{1, 30, 0};
    cameraBounds = bounds;

    if (!killZoneTransform) return;
    // The center is half the zone's height below the bounds, so the top edge of a shape one unit
    // high meets their lower edge. It is 100 wider than they are, 50 on either side.
    killZoneTransform->SetPosition(
        Vector3{bounds.Center().x * TILE_SIZE.x, (bounds.min.y - KILL_ZONE_HEIGHT / 2) * TILE_SIZE.y, 0});
    killZoneTransform->SetLocalScale(
        Vector3{(bounds.Size().x + 100) * TILE_SIZE.x, TILE_SIZE.y * KILL_ZONE_HEIGHT, 0});
}

void Game::ShowMenuBackground(bool showEffects) { ShowGameBackground("mountains", {}, showEffects); }

void Game::ShowGameBackground(std::string_view theme, Color color, bool showEffects) {
    // Everything is hidden first, so a theme that isn't known below shows no background at all.
    HideAllBackgrounds();
    auto show = [&](const Ref<Object>& background, const Ref<Object>& effects) {
        if (effects) effects->SetActive(showEffects);
        if (!background) return;
        background->SetActive(true);
        // Gets the pictures of the theme going before they are drawn. The custom background is one
        // colored sprite and needs no atlas.
        Content::Current().Get<SpriteAtlas>("themes/" + std::string(theme))->ReadAhead();
    };
    if (theme == "mountains") show(mountainsBackground, mountainsEffects);
    if (theme == "halloween") show(halloweenBackground, halloweenEffects);
    if (theme == "christmas") show(christmasBackground, christmasEffects);
    if (theme == "custom" && customBackground) {
        customBackground->object->SetActive(true);
        customBackground->SetColor(color);
    }
}

void Game::ShowEditorBackground(Color color) {
    HideAllBackgrounds();
    // Without a plain background nothing is shown, as the others are hidden by now.
    if (!plainBackground) return;
    plainBackground->object->SetActive(true);
    plainBackground->SetColor(color);
}

void Game::HideAllBackgrounds() {
    for (const Ref<Object>& background : {mountainsBackground, halloweenBackground, christmasBackground}) {
        if (background) background->SetActive(false);
    }
    for (const Ref<SpriteRenderer>& background : {customBackground, plainBackground}) {
        if (background) background->object->SetActive(false);
    }
}

}
