/*
 * Keeps one handle per layer and object and files it in several indexes: by id, scene object,
 * prefab type and tag. The handles are owned in their own lists while the indexes hold plain
 * pointers, so dropping an object only takes it out of the indexes, and FreeRefs ends the handles
 * later. Pattern textures are decoded at first use and cached under a pixel budget for the whole
 * level. Point and box queries pick a scope, turn the drawn position into the simulated one, and
 * test bounds before exact shapes.
 */
#include "src/shared/game/objects/GameObjects.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/GameTextures.h"
#include "src/shared/graphics/SolidParts.h"

namespace Brastel {

// --- Layers and objects

GameObjects::GameObjects() = default;
GameObjects::~GameObjects() = default;

// Counts in unsigned numbers because signed overflow is undefined: after 2147483647 comes
// -2147483648.
int32_t FollowingId(int32_t id) { return int32_t(uint32_t(id) + 1); }

RavuLayerRef& GameObjects::MakeLayerRef(std::shared_ptr<RavuLayer> layer) {
    RavuLayerRef& ref = *layerRefs.emplace_back(std::make_unique<RavuLayerRef>());
    // The id is read before the layer is moved away on the next line.
    ref.id = layer->id;
    ref.layer = std::move(layer);
    ravuLayers.Set(ref.id, &ref);
    return ref;
}

RavuObjectRef& GameObjects::MakeObjectRef(
    std::shared_ptr<RavuObjectData> data, std::shared_ptr<const RavuPrefab> prefab, Object& made) {
    // Each handle is allocated on its own, so its address stays the same while the list grows; the
    // indexes rely on that.
    RavuObjectRef& ref = *objectRefs.emplace_back(std::make_unique<RavuObjectRef>());
    ref.id = data->id;
    ref.transform = &made;
    ref.prefab = std::move(prefab);
    ref.objectData = std::move(data);
    ravuObjects.Set(ref.id, &ref);
    objectsByTransform[&made] = &ref;
    objectsByType[size_t(ref.prefab->info->type)].push_back(&ref);
    UpdateObjectTag(ref, ref.objectData->tag.Get(), "");
    return ref;
}

// Type and tag are read from the handle to find its lists, so they must still be those under which
// it was filed. If the scene object is already gone, its entry in objectsByTransform stays behind,
// and the lookup by object rejects it.
void GameObjects::DropObject(RavuObjectRef& ref) {
    ravuObjects.Remove(ref.id);
    if (ref.transform) objectsByTransform.erase(ref.transform.Get());
    std::erase(objectsByType[size_t(ref.prefab->info->type)], &ref);
    UpdateObjectTag(ref, "", ref.objectData->tag.Get());
    std::erase(startObjects, &ref);
    updatedObjects.Remove(&ref);
    std::erase(dynamicObjects, &ref);
    std::erase(particleSystemObjects, &ref);
}

// Leaves the handles alive, so pointers held elsewhere stay valid until FreeRefs. The id counters
// go on from where they were.
void GameObjects::DropLevel() {
    ravuLayers.Clear();
    ravuObjects.Clear();
    objectsByTransform.clear();
    for (auto& objects : objectsByType) objects.clear();
    objectsByTag.Clear();
    patternTextures.clear();
    startObjects.clear();
    updatedObjects.Clear();
    dynamicObjects.clear();
    particleSystemObjects.clear();
}

// Call it after DropLevel, since the indexes would otherwise point at freed handles.
void GameObjects::FreeRefs() {
    objectRefs.clear();
    layerRefs.clear();
}

// Searches on from the last id given out, so a freed id isn't reused at once. With 5 next and both
// 5 and 6 taken, it returns 7 and remembers 8. The id counts as taken only once a layer is made
// with it.
int32_t GameObjects::GetNextRavuLayerId() {
    int32_t id = nextLayerId;
    while (ravuLayers.Has(id)) id = FollowingId(id);
    nextLayerId = FollowingId(id);
    return id;
}

int32_t GameObjects::GetNextRavuObjectId() {
    int32_t id = nextObjectId;
    while (ravuObjects.Has(id)) id = FollowingId(id);
    nextObjectId = FollowingId(id);
    return id;
}

void GameObjects::MarkRavuObjectUpdated(RavuObjectRef& object, RavuObjectUpdate update) {
    // A first mark creates the entry, and later ones add their flags to it, so no earlier change
    // is forgotten.
    RavuObjectUpdate& marked = updatedObjects[&object];
    marked = marked | update;
}

// An empty tag means none and is never filed. Passing the same tag twice moves the object to the
// end of its list, which changes what GetRavuObjectWithTag returns if it was the first.
void GameObjects::UpdateObjectTag(RavuObjectRef& object, std::string_view tag, std::string_view previousTag) {
    if (!previousTag.empty()) {
        if (auto* objects = objectsByTag.Find(previousTag)) std::erase(*objects, &object);
    }
    if (!tag.empty()) objectsByTag[tag].push_back(&object);
}

RavuLayerRef* GameObjects::GetRavuLayer(int32_t layerId) const {
    RavuLayerRef* const* found = ravuLayers.Find(layerId);
    return found ? *found : nullptr;
}

RavuObjectRef* GameObjects::GetRavuObject(int32_t objectId) const {
    RavuObjectRef* const* found = ravuObjects.Find(objectId);
    return found ? *found : nullptr;
}

RavuObjectRef* GameObjects::GetRavuObject(const Object* object) const {
    auto found = objectsByTransform.find(object);
    if (found == objectsByTransform.end() || !(found->second->transform == object)) return nullptr;
    return found->second;
}

RavuObjectRef* GameObjects::GetRavuObjectWithPrefabType(RavuPrefabType type) const {
    auto objects = GetRavuObjectsWithPrefabType(type);
    return objects.empty() ? nullptr : objects.front();
}

// A view of the live list: making or dropping an object of this type can invalidate it, so copy it
// before doing so in a loop.
std::span<RavuObjectRef* const> GameObjects::GetRavuObjectsWithPrefabType(RavuPrefabType type) const {
    return objectsByType.at(size_t(type));
}

RavuObjectRef* GameObjects::GetRavuObjectWithTag(std::string_view tag) const {
    auto objects = GetRavuObjectsWithTag(tag);
    return objects.empty() ? nullptr : objects.front();
}

// Also a view of the live list, which retagging can invalidate too.
std::span<RavuObjectRef* const> GameObjects::GetRavuObjectsWithTag(std::string_view tag) const {
    const std::vector<RavuObjectRef*>* objects = objectsByTag.Find(tag);
    return objects ? std::span<RavuObjectRef* const>(*objects) : std::span<RavuObjectRef* const>();
}

// Unknown ids are skipped, so positions in the result needn't match those in ids; an id given
// twice is found twice.
void GameObjects::GetRavuObjects(std::span<const int32_t> ids, std::vector<RavuObjectRef*>& found) const {
    for (int32_t id : ids) {
        if (RavuObjectRef* object = GetRavuObject(id)) found.push_back(object);
    }
}

// --- Patterns

namespace {

// Authors' pictures tile over terrain: more pixels than this only fill memory.
constexpr int LONGEST_PATTERN_SIDE = 2048;
constexpr int64_t MOST_PATTERN_PIXELS = 64 << 20;  // of a level: 256 of the largest that the editor makes

int64_t PixelsOf(const TextureList& textures) {
    int64_t pixels = 0;
    // Widened before the multiplication, so that the product can't overflow an int.
    for (const auto& texture : textures) pixels += int64_t(texture->Size().x) * texture->Size().y;
    return pixels;
}

}

// Built-in patterns win over the level's own with the same id, and an unknown id gets the textures
// of pattern 0.
const TextureList& GameObjects::GetRavuPatternTextures(int32_t patternId) {
    const TextureList& builtIn = GetDefaultPatternTextures(patternId);
    if (!builtIn.empty()) return builtIn;
    auto found = std::ranges::find(levelData->patterns, patternId, &RavuPattern::id);
    return found == levelData->patterns.end() ? GetDefaultPatternTextures(0)
                                              : GetRavuPatternTextures(**found);
}

const TextureList& GameObjects::GetRavuPatternTextures(const RavuPattern& pattern) {
    const TextureList& builtIn = GetDefaultPatternTextures(pattern.id);
    if (!builtIn.empty()) return builtIn;
    // The entry is made before decoding, so a pattern whose pictures all fail is remembered as
    // empty and isn't decoded again at each call. The reference stays good while other patterns
    // are added, but not once this one is deleted.
    auto [known, isNew] = patternTextures.try_emplace(pattern.id);
    TextureList& textures = known->second;
    if (isNew) {
        int64_t pixels = 0;
        for (const auto& [id, others] : patternTextures) pixels += PixelsOf(others);
        for (const Bytes& data : pattern.textureDatas) {
            // Checked before each picture, so the last one may pass the limit. At 67,000,000
            // pixels, just below 67,108,864, a picture of 1024 by 1024 still gets in and brings
            // the sum to 68,048,576; the next is refused.
            if (pixels >= MOST_PATTERN_PIXELS) {
                Log::Warning("the level's patterns are too large to show all of them");
                break;
            }
            // A picture that can't be decoded is left out alone, and the rest of the pattern still
            // loads.
            try {
                Picture picture = DecodePicture(data, LONGEST_PATTERN_SIDE);
                textures.push_back(std::make_shared<Texture>(picture, TextureEdge::REPEAT));
                pixels += PixelsOf({textures.back()});
            } catch (...) {
                Log::Warning(
                    "a picture of pattern " + std::to_string(pattern.id) +
                    " can't be used: " + Log::CurrentException());
            }
        }
    }
    return textures.empty() ? GetDefaultPatternTextures(0) : textures;
}

void GameObjects::UpdateRavuPatternTextures(int32_t patternId, const TextureList& newTextures) {
    auto known = patternTextures.find(patternId);
    // A pattern not decoded yet needs no update here; its first request reads the level's data.
    if (known == patternTextures.end()) return;
    TextureList& textures = known->second;
    textures.resize(newTextures.size());
    for (size_t n = 0; n < textures.size(); ++n) {
        // Equal sizes are copied into the existing texture, so whoever shows it sees the change.
        // Otherwise the texture is replaced, and holders keep the old one until they ask again.
        // Slots added by the resize are null, hence the first test.
        if (textures[n] && textures[n]->Size() == newTextures[n]->Size()) {
            textures[n]->CopyFrom(*newTextures[n]);
        } else {
            textures[n] = newTextures[n];
        }
    }
}

// Empty lists are forgotten as well, so their next request decodes again with the freed room.
void GameObjects::DeleteRavuPatternTextures(int32_t patternId) {
    patternTextures.erase(patternId);
    // Some may have found no room beside it.
    std::erase_if(patternTextures, [](const auto& known) { return known.second.empty(); });
}

// --- What lies where

namespace {

bool IsPickable(const Ref<Renderer>& renderer) { return renderer && IsSolid(*renderer); }

bool IsHit(const Renderer& renderer, Vector2 worldPoint) {
    // Vertices and outlines are in the object's own space, so the point is brought there instead
    // of moving each of them.
    Vector2 point = renderer.object->ToLocal(Vector3(worldPoint, 0)).XY();
    if (auto* shown = dynamic_cast<const MeshRenderer*>(&renderer)) {
        const Mesh* mesh = shown->GetMesh().get();
        return mesh && MathUtils::IsPointInMesh2D(point, mesh->Vertices(), mesh->Triangles());
    }
    if (auto* shown = dynamic_cast<const SpriteRenderer*>(&renderer); shown && shown->GetSprite()) {
        return std::ranges::any_of(shown->GetSprite()->Outlines(), [&](const std::vector<Vector2>& outline) {
            return MathUtils::IsPointInPolygon(point, outline);
        });
    }
    return false;
}

// A box of the world as a renderer sees it from its own object.
struct LocalBox {
    LocalBox(const Object& object, Vector2 worldCenter, Vector2 worldExtents) {
        Matrix toLocal = object.WorldMatrix().Inverse();
        center = toLocal.Point(Vector3(worldCenter, 0)).XY();
        // The half sides are turned as directions, without translation; their new lengths become
        // the extents. For an object scaled by 2 and not rotated, a half width of 4 becomes the
        // axis (1, 0) with extent 2.
        xAxis = toLocal.Direction(Vector3(worldExtents.x, 0, 0)).XY();
        yAxis = toLocal.Direction(Vector3(0, worldExtents.y, 0)).XY();
        extents = {xAxis.Length(), yAxis.Length()};
        // A box without width has a zero axis, which can't be divided by its length and stays
        // zero.
        if (extents.x > 0) xAxis = xAxis / extents.x;
        if (extents.y > 0) yAxis = yAxis / extents.y;
    }
    Vector2 center, xAxis, yAxis, extents;
};

bool IsHit(const Renderer& renderer, Vector2 worldCenter, Vector2 worldExtents) {
    LocalBox box(*renderer.object, worldCenter, worldExtents);
    if (auto* shown = dynamic_cast<const MeshRenderer*>(&renderer)) {
        const Mesh* mesh = shown->GetMesh().get();
        return mesh &&
               MathUtils::CheckRectVSMesh2D(
                   box.center, box.xAxis, box.yAxis, box.extents, mesh->Vertices(), mesh->Triangles());
    }
    if (auto* shown = dynamic_cast<const SpriteRenderer*>(&renderer); shown && shown->GetSprite()) {
        return std::ranges::any_of(shown->GetSprite()->Outlines(), [&](const std::vector<Vector2>& outline) {
            return MathUtils::CheckRectVSPolygon(box.center, box.xAxis, box.yAxis, box.extents, outline);
        });
    }
    return false;
}

}

// A parent id other than 0 wins, and the layer is then ignored even if the parent isn't found. An
// unknown id throws, so callers that go through all layers check for the handle first. Hidden and
// locked layers aren't refused here.
const Object& GameObjects::QueryScope(int32_t parentObjectId, int32_t layerId) const {
    RavuObjectRef* parent = parentObjectId != 0 ? GetRavuObject(parentObjectId) : nullptr;
    RavuLayerRef* layer = parentObjectId == 0 ? GetRavuLayer(layerId) : nullptr;
    Object* scope = parent ? parent->transform.Get() : layer ? layer->transform.Get() : nullptr;
    if (!scope) throw ArgumentError("there is no such layer or object to search in");
    return *scope;
}

RavuObjectRef* GameObjects::PointQuery(Vector2 worldPoint, int32_t parentObjectId, int32_t layerId) const {
    if (parentObjectId != 0 || layerId != 0) {
        return PointQuery(worldPoint, QueryScope(parentObjectId, layerId));
    }
    // Goes from the last layer to the first and stops at the first hit, so a later layer hides
    // those before it.
    for (size_t n = levelData->layers.size(); n-- > 0;) {
        const RavuLayer& layer = *levelData->layers[n];
        if (layer.hidden || layer.locked) continue;
        if (!GetRavuLayer(layer.id)) continue;
        if (RavuObjectRef* hit = PointQuery(worldPoint, QueryScope(0, layer.id))) return hit;
    }
    return nullptr;
}

namespace {

// Layers may be drawn elsewhere than they are simulated: what is seen is what is hit.
Matrix FromDrawnToSimulated(const Object& parent) {
    // Without an active motion among the parents the point stays as it is. Otherwise the shift,
    // which leads from simulated to drawn, is inverted.
    const auto* motion = parent.GetInParents<SmoothMotion>();
    return motion && motion->IsActiveAndEnabled() ? motion->Shift().Inverse() : Matrix{};
}

}

RavuObjectRef* GameObjects::PointQuery(Vector2 drawnPoint, const Object& parent) const {
    const Vector2 worldPoint = FromDrawnToSimulated(parent).Point(drawnPoint);
    // Those whose bounds have the point, the foremost first.
    std::vector<std::pair<float, RavuObjectRef*>> candidates;
    // Looks at direct children only; those without a handle are passed over.
    for (const Object* child : parent.Children()) {
        RavuObjectRef* object = GetRavuObject(child);
        if (!object) continue;
        auto near = std::ranges::find_if(object->renderers, [&](const Ref<Renderer>& renderer) {
            return IsPickable(renderer) && renderer->WorldBounds().Contains(worldPoint);
        });
        if (near != object->renderers.end()) {
            // The depth is that of the first renderer in the list whose bounds have the point,
            // which needn't be the foremost of the object.
            candidates.emplace_back((*near)->object->Position().z, object);
        }
    }
    // Smaller z comes first, so -1 is tried before 0. The sort is stable, so objects of equal
    // depth keep the order of the children.
    std::ranges::stable_sort(candidates, {}, &std::pair<float, RavuObjectRef*>::first);
    for (auto [depth, object] : candidates) {
        // Tries each pickable renderer again, since the one that gave the depth may have the point
        // in its bounds but not in its shape.
        bool isHit = std::ranges::any_of(object->renderers, [&](const Ref<Renderer>& renderer) {
            return IsPickable(renderer) && IsHit(*renderer, worldPoint);
        });
        if (isHit) return object;
    }
    return nullptr;
}

// A null onlyPrefabIds lets every prefab through, while an empty list lets none through. Results
// follow the order of layers and children, not depth.
std::vector<QueryResult> GameObjects::BoxQuery(
    Vector2 center, Vector2 extents, int32_t parentObjectId, int32_t layerId,
    const std::vector<int32_t>* onlyPrefabIds) const {
    std::vector<QueryResult> found;
    if (parentObjectId != 0 || layerId != 0) {
        BoxQuery(center, extents, QueryScope(parentObjectId, layerId), onlyPrefabIds, found);
        return found;
    }
    for (const std::shared_ptr<RavuLayer>& layer : levelData->layers) {
        if (layer->hidden || layer->locked || !GetRavuLayer(layer->id)) continue;
        BoxQuery(center, extents, QueryScope(0, layer->id), onlyPrefabIds, found);
    }
    return found;
}

void GameObjects::BoxQuery(
    Vector2 drawnCenter, Vector2 drawnExtents, const Object& parent,
    const std::vector<int32_t>* onlyPrefabIds, std::vector<QueryResult>& found) const {
    const Matrix toSimulated = FromDrawnToSimulated(parent);  // moves and scales, and never turns
    // One factor, taken from the x axis, scales both half sides. If the layer is drawn twice as
    // large, the inverse holds 0.5, and extents of (4, 2) become (2, 1).
    const Vector2 center = toSimulated.Point(drawnCenter), extents = drawnExtents * toSimulated.xAxis.x;
    Bounds box(Vector3(center - extents), Vector3(center + extents));
    auto touches = [&](const Ref<Renderer>& renderer) {
        // The cheap bounds test comes first and spares most exact ones, which need an inverse
        // matrix and a walk through the shape.
        return IsPickable(renderer) && renderer->WorldBounds().Overlaps(box) &&
               IsHit(*renderer, center, extents);
    };
    for (const Object* child : parent.Children()) {
        RavuObjectRef* object = GetRavuObject(child);
        if (!object) continue;
        if (onlyPrefabIds && !std::ranges::count(*onlyPrefabIds, object->objectData->prefabId)) continue;
        // An object without renderers counts by its position alone: with center (0, 0) and extents
        // (2, 1), one at (1.5, 0.5) is found and one at (3, 0) isn't. An object whose renderers
        // are all unpickable is never found.
        bool isHit = object->renderers.empty()
                         ? MathUtils::IsPointInRect(child->Position().XY(), center, {1, 0}, {0, 1}, extents)
                         : std::ranges::any_of(object->renderers, touches);
        if (isHit) found.push_back({object});
    }
}

}
