/*
 * Moves objects into, out of and around an edited level, in its records and in the running game
 * alike. New objects start as bare records from CopyFor or CopyUserPrefab; Create enters them into
 * the level and their parent's list, and Load builds them in the game. Deletion takes ids out of
 * the lists, then Unload removes running objects and records. Depths lag behind: changes only mark
 * a sorting layer as stale, and ApplyOrder numbers it anew. Mend has to come first, because walks
 * such as Collect follow childrenIds without a limit of their own.
 */
#include "src/features/editor/objects/ObjectTree.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/renderers/Renderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SortingGroup.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/EditorVisuals.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/LayerNames.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/ObjectLinks.h"

namespace Brastel {

// --- Levels from strangers --------------------------------------------------------------------------------

namespace {

// Keeps of a list what it may hold, and tells these objects where they stand.
void MendList(
    LevelData& level, std::vector<int32_t>& ids, int32_t layerId, int32_t parentId,
    OrderedSet<int32_t>& known) {
    // known.Add comes last, so that only ids with a record are remembered. With no record for 9,
    // {5, 0, 5, 9} becomes {5}. As all lists share known, the first list that names an object
    // keeps it.
    std::erase_if(ids, [&](int32_t id) { return id == 0 || !level.objects.Has(id) || !known.Add(id); });
    for (int32_t id : ids) {
        RavuObjectData& object = *level.objects.At(id);
        // The lists decide: what the record itself says about its id, layer and parent is
        // overwritten.
        object.id = id;
        object.layerId = layerId;
        object.parentId = parentId;
    }
}

// The smallest free id from 1 on, as 0 counts as no id: layers 1, 2 and 4 give 3.
int32_t FreeLayerId(const LevelData& level) {
    int32_t id = 1;
    while (level.GetRavuLayer(id)) ++id;
    return id;
}

}

// Goes through the tree one generation after the other, so an object named at several depths stays
// at the highest. A group that lists something around itself finds that id known already, which
// cuts the circle. Only the lists lose entries; the records stay in level.objects.
void ObjectTree::Mend(LevelData& level) {
    OrderedSet<int32_t> layerIds, known;
    for (const std::shared_ptr<RavuLayer>& layer : level.layers) {
        // Layers get their ids before any object is visited, because mend copies them into the
        // objects. FreeLayerId looks at later layers too: of 2, 2, 1 the second becomes 3 and the
        // last keeps its 1.
        if (layer->id == 0 || !layerIds.Add(layer->id)) {
            layer->id = FreeLayerId(level);
            layerIds.Add(layer->id);
        }
    }
    RecordList<RavuObjectData> generation, next;
    auto mend = [&](std::vector<int32_t>& ids, int32_t layerId, int32_t parentId) {
        MendList(level, ids, layerId, parentId, known);
        for (int32_t id : ids) next.push_back(level.objects.At(id));
    };
    for (const std::shared_ptr<RavuLayer>& layer : level.layers) mend(layer->objectIds, layer->id, 0);
    for (int depth = 1; !next.empty(); ++depth) {
        // next has to be empty before the loop, since mend fills it with the children while
        // generation is walked.
        generation = std::exchange(next, {});
        for (const std::shared_ptr<RavuObjectData>& group : generation) {
            // Objects right in a layer have depth 1. At depth 60 the list is emptied before mend
            // sees it, so nothing more is queued from there and the outer loop ends.
            if (depth == DEEPEST_GROUP) group->childrenIds.clear();
            mend(group->childrenIds, group->layerId, group->id);
        }
    }
}

// --- Who is where -----------------------------------------------------------------------------------------

std::shared_ptr<RavuObjectData> ObjectTree::Find(int32_t objectId) const {
    return editor.LevelData->GetRavuObject(objectId);
}

// An object whose transform is gone counts as not running, so callers use the transform of what
// they get without another check.
RavuObjectRef* ObjectTree::FindRunning(int32_t objectId) const {
    RavuObjectRef* found = editor.game->GetRavuObject(objectId);
    return found && found->transform ? found : nullptr;
}

RavuPrefabType ObjectTree::TypeOf(const RavuObjectData& object) const {
    const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
    return prefab ? prefab->info->type : RavuPrefabType::GROUP;
}

// With a group given, the layer comes from the group's record and layerId is ignored. Empty when
// the group or the layer doesn't exist.
std::optional<ObjectParent> ObjectTree::FindParent(int32_t layerId, int32_t parentObjectId) const {
    ObjectParent parent;
    if (parentObjectId != 0) {
        parent.group = Find(parentObjectId);
        if (!parent.group) return {};
        layerId = parent.group->layerId;
    }
    parent.layer = editor.LevelData->GetRavuLayer(layerId);
    return parent.layer ? std::optional(parent) : std::nullopt;
}

std::optional<ObjectParent> ObjectTree::ParentOf(const RavuObjectData& object) const {
    return FindParent(object.layerId, object.parentId);
}

std::optional<ObjectParent> ObjectTree::FindActiveParent() const {
    const int32_t groupId = editor.selection->ActiveObjectId;
    // Hidden and locked are asked only of the active layer, not of the one around an entered
    // group. When the entered group has no record the result is empty; it doesn't fall back to the
    // layer.
    if (groupId != 0) return FindParent(0, groupId);
    std::shared_ptr<RavuLayer> layer = editor.LevelData->GetActiveRavuLayer();
    if (!layer || layer->hidden || layer->locked) return {};
    return ObjectParent{layer, nullptr};
}

std::optional<ObjectParent> ObjectTree::RequireActiveParent() const {
    std::optional<ObjectParent> parent = FindActiveParent();
    if (!parent) ShowToast("layer_hidden_or_locked");
    return parent;
}

// The result is its own queue: with 1 holding 2 and 3, and 2 holding 4, Collect(1) gives 1, 2, 3,
// 4. The loop goes by index because push_back may move the storage. Unload relies on parents
// coming before their children.
ObjectDataList ObjectTree::Collect(std::span<const int32_t> objectIds) const {
    ObjectDataList found = FindAll(objectIds);
    for (size_t n = 0; n < found.size(); ++n) {
        for (auto& child : FindAll(found[n]->childrenIds)) found.push_back(std::move(child));
    }
    return found;
}

ObjectDataList ObjectTree::FindAll(std::span<const int32_t> objectIds) const {
    ObjectDataList found;
    for (int32_t id : objectIds) {
        if (auto object = Find(id)) found.push_back(std::move(object));
    }
    return found;
}

int32_t ObjectTree::FindAt(Vector2 worldPos, int32_t groupId) {
    ApplyOrder();
    // A group that isn't running gives no hit, rather than one from the layers.
    if (groupId != 0 && !FindRunning(groupId)) return 0;
    const RavuObjectRef* hit = editor.game->PointQuery(worldPos, groupId, 0);
    return hit ? hit->id : 0;
}

// An exact hit wins. Otherwise a small square around the point is searched, then one twice as
// wide, so that something close is preferred to something at the edge of the reach.
int32_t ObjectTree::FindUnderFinger(Vector2 worldPos, int32_t groupId) {
    if (const int32_t hit = FindAt(worldPos, groupId)) return hit;
    constexpr float REACH = 0.035f;  // of half the height of the view
    for (float share : {0.5f, 1.0f}) {
        // Half the side of the square in world units: with an orthographic size of 10 it is 0.175
        // in the first round and 0.35 in the second.
        const float reach = REACH * share * editor.canvas->OrthographicSize();
        const Vector2 way(reach, reach);
        const std::vector<int32_t> found = FindIn(worldPos - way, worldPos + way, groupId);
        // Nearest goes by the position of the object, not by its outline. Squared lengths order
        // the same way as lengths, and an empty list gives end().
        const auto nearest = std::ranges::min_element(found, {}, [&](int32_t id) {
            return (FindRunning(id)->transform->Position().XY() - worldPos).LengthSquared();
        });
        if (nearest != found.end()) return *nearest;
    }
    return 0;
}

std::vector<int32_t> ObjectTree::FindIn(Vector2 startPos, Vector2 endPos, int32_t groupId) {
    std::vector<int32_t> found;
    if (groupId != 0 && !FindRunning(groupId)) return found;
    // The corners may come in any order: from (4, 1) to (0, 3) the extents are (2, 1) around the
    // middle (2, 2).
    const Vector2 extents(std::abs(endPos.x - startPos.x) / 2, std::abs(endPos.y - startPos.y) / 2);
    for (const QueryResult& hit : editor.game->BoxQuery((startPos + endPos) * 0.5f, extents, groupId, 0)) {
        found.push_back(hit.objectRef->id);
    }
    return found;
}

// --- Places -----------------------------------------------------------------------------------------------

Object* ObjectTree::TransformOf(const ObjectParent& parent) const {
    if (parent.group) {
        RavuObjectRef* running = FindRunning(parent.group->id);
        return running ? running->transform.Get() : nullptr;
    }
    RavuLayerRef* running = editor.game->GetRavuLayer(parent.layer->id);
    return running ? running->transform.Get() : nullptr;
}

// Undoes ToWorld as long as the space is drawn in the same place for both.
Vector2 ObjectTree::ToLocal(const Object& space, Vector2 worldPos) {
    return SmoothMotion::DrawnMatrix(space).Inverse().Point(worldPos);
}

Vector2 ObjectTree::ToWorld(const Object& space, Vector2 localPos) {
    return SmoothMotion::DrawnMatrix(space).Point(localPos);
}

// --- Coming and going -------------------------------------------------------------------------------------

int32_t ObjectTree::GetNextObjectId() const {
    // Starts at 0 so that the game is asked at least once.
    int32_t id = 0;
    // Records that the game couldn't build have ids too.
    while (id == 0 || editor.LevelData->objects.Has(id)) id = editor.game->GetNextRavuObjectId();
    return id;
}

// Needs two passes: a copy may refer to one further down the list, so all new ids have to be known
// before references are changed. The order of the sources is kept, which CopyUserPrefab depends
// on. Nothing enters the level here; that is left to Create.
ObjectDataList ObjectTree::CopyFor(
    const ObjectParent& parent, const ObjectDataList& sources, IdChanges& idChanges,
    const IdChanges& wantedIds) {
    const LevelData& level = *editor.LevelData;
    ObjectDataList copies = sources;
    // The copies aren't in level.objects yet, so ids given to earlier ones have to be remembered
    // here.
    OrderedSet<int32_t> taken;
    for (const std::shared_ptr<RavuObjectData>& copy : copies) {
        const int32_t sourceId = copy->id;
        // A wanted id is taken only if no record and no earlier copy has it; otherwise, or when
        // none is wanted, new ones are drawn until one is free.
        int32_t id = wantedIds.GetOr(sourceId, 0);
        while (id == 0 || level.objects.Has(id) || !taken.Add(id)) id = GetNextObjectId();
        copy->id = id;
        copy->layerId = parent.layer->id;
        idChanges.Set(sourceId, id);
    }
    for (const std::shared_ptr<RavuObjectData>& copy : copies) {
        // A copy whose parent was copied follows it, and the others go right into the new parent.
        // When 7 with its child 8 becomes 20 and 21 in group 3, 20 gets the parent 3 and 21 the
        // parent 20.
        copy->parentId = idChanges.GetOr(copy->parentId, parent.GroupId());
        for (int32_t& id : copy->childrenIds) id = idChanges.GetOr(id, id);
        ReplaceIdsInProperties(*copy, idChanges);
    }
    return copies;
}

// The first object has to be the root. Ids that are 0 or occur twice are refused at once, then the
// children are followed from the root, and each has to name as its parent the object that lists
// it.
bool ObjectTree::IsTree(const ObjectDataList& objects) {
    OrderedMap<int32_t, const RavuObjectData*> byId;
    for (const auto& object : objects) {
        if (object->id == 0 || !byId.Add(object->id, object.get())) return false;
    }
    if (objects.empty()) return false;
    std::vector<const RavuObjectData*> reached = {objects.front().get()};
    for (size_t n = 0; n < reached.size(); ++n) {
        for (int32_t id : reached[n]->childrenIds) {
            const auto* child = byId.Find(id);
            // The limit on the size also stops circles: if 1 lists 2 and 2 lists 1, both are
            // reached when 1 turns up again, and the answer is false.
            if (!child || (*child)->parentId != reached[n]->id || reached.size() == objects.size())
                return false;
            reached.push_back(*child);
        }
    }
    // The root may name a parent, but not one among these objects.
    return reached.size() == objects.size() && !byId.Has(objects.front()->parentId);
}

ObjectDataList ObjectTree::CopyUserPrefab(
    const ObjectParent& parent, const RavuUserPrefab& userPrefab, IdChanges& idChanges,
    const IdChanges& wantedIds) {
    // An empty list tells the caller that the template is no tree.
    if (!IsTree(userPrefab.objectDatas)) return {};
    ObjectDataList copies = CopyFor(parent, userPrefab.objectDatas, idChanges, wantedIds);
    for (size_t n = 0; n < copies.size(); ++n) {
        // IsTree has made sure that the first object is the root, and only the root carries the id
        // of the template. Each copy still remembers which object of the template it came from.
        copies[n]->userPrefabId = n == 0 ? userPrefab.id : 0;
        copies[n]->userPrefabObjectId = userPrefab.objectDatas[n]->id;
    }
    return copies;
}

void ObjectTree::ReplaceIdsInProperties(RavuObjectData& object, const IdChanges& idChanges) {
    ChangeLinks(object, [&](int32_t id) { return idChanges.GetOr(id, id); });
}

void ObjectTree::Create(
    const ObjectParent& parent, const ObjectDataList& objects, const std::vector<int32_t>& rootObjectIds) {
    CreateObjectsEditorHistoryChange change{.create = true, .objectDatas = objects};
    // The records have to be in the level before Load, which looks them up there by id.
    for (const std::shared_ptr<RavuObjectData>& object : objects) {
        editor.LevelData->objects.Set(object->id, object);
    }
    std::vector<int32_t>& ids = parent.Ids();
    // The step keeps the whole list from before and after: {4, 5} with the new root 9 becomes {4,
    // 5, 9}.
    const std::vector<int32_t> before = ids;
    ids.insert(ids.end(), rootObjectIds.begin(), rootObjectIds.end());
    // Groups and layers have maps of their own, since a layer and an object may have the same id.
    auto& changes = parent.group ? change.objectChanges : change.layerChanges;
    changes.Set(parent.group ? parent.group->id : parent.layer->id, {rootObjectIds, {before, ids}});

    Load(parent, rootObjectIds);
    editor.history->AddChange(std::move(change));
}

// Sorts the ids by parent first, so that each list is changed once and its step holds one state
// before and one after. Ids without a record or a parent take no part in that.
void ObjectTree::Delete(const std::vector<int32_t>& objectIds) {
    struct Origin {
        ObjectParent parent;
        OrderedSet<int32_t> ids;
    };
    OrderedMap<int32_t, Origin> layers, groups;
    for (int32_t id : objectIds) {
        const auto object = Find(id);
        const auto parent = object ? ParentOf(*object) : std::nullopt;
        if (!parent) continue;
        Origin& origin = parent->group ? groups[parent->group->id] : layers[parent->layer->id];
        origin.parent = *parent;
        origin.ids.Add(id);
    }

    // Has to be collected before Unload, which takes the records out of the level. The step then
    // keeps them alive.
    CreateObjectsEditorHistoryChange change{.create = false, .objectDatas = Collect(objectIds)};
    auto takeOut = [](OrderedMap<int32_t, Origin>& origins, auto& changes) {
        for (const auto& [parentId, origin] : origins) {
            std::vector<int32_t>& ids = origin.parent.Ids();
            const std::vector<int32_t> before = ids;
            std::erase_if(ids, [&, &taken = origin.ids](int32_t id) { return taken.Has(id); });
            // With 3 and 1 taken from {1, 2, 3, 4}, the step holds that list and {2, 4}, which
            // tells where they stood.
            changes.Set(parentId, {{origin.ids.begin(), origin.ids.end()}, {before, ids}});
        }
    };
    takeOut(layers, change.layerChanges);
    takeOut(groups, change.objectChanges);

    Unload(change.objectDatas);
    // Comes after Unload, because only then are the references empty and can be recognised. For a
    // group that was deleted itself nothing happens.
    for (const auto& [id, origin] : groups) ForgetRenderers(id);
    editor.history->AddChange(std::move(change));
}

// Copies the record before and after the change, so that later edits of the same record don't
// alter the step.
void ObjectTree::Edit(RavuObjectData& object, const std::function<void()>& change) {
    const auto before = std::make_shared<RavuObjectData>(object);
    change();
    if (RavuObjectRef* running = FindRunning(object.id)) editor.visuals->ShowEditorInfo(*running, false);
    editor.history->AddChange(
        EditObjectEditorHistoryChange{object.id, before, std::make_shared<RavuObjectData>(object)});
}

// Each object is followed by all below it: with a layer listing 5 and 2, and 5 holding 9, the
// order is 5, 9, 2.
void ObjectTree::ArrangeRecords() {
    RecordMap<int32_t, RavuObjectData>& objects = editor.LevelData->objects;
    RecordMap<int32_t, RavuObjectData> arranged;
    arranged.Reserve(objects.Count());
    auto add = [&](auto& self, const std::vector<int32_t>& ids) -> void {
        for (const auto& object : FindAll(ids)) {
            arranged.Set(object->id, object);
            self(self, object->childrenIds);
        }
    };
    for (const std::shared_ptr<RavuLayer>& layer : editor.LevelData->layers) add(add, layer->objectIds);
    // Keeps records that no list names, behind all others; without this they would be lost when
    // the map is replaced.
    for (const auto& [id, object] : objects) arranged.Add(id, object);  // what stands nowhere
    objects = std::move(arranged);
}

// --- The running game -------------------------------------------------------------------------------------

void ObjectTree::Load(const ObjectParent& parent, std::span<const int32_t> rootObjectIds) {
    Object* transform = TransformOf(parent);
    if (!transform) return;
    // Only a start for building: the call at the end marks the sorting layer, and ApplyOrder then
    // gives the lasting depths.
    int32_t order = 0;
    RavuObjectRef* group = parent.group ? FindRunning(parent.group->id) : nullptr;
    for (int32_t id : rootObjectIds) {
        // Each root is tried by itself, so one that can't be built is logged and the rest still
        // appear. Its record stays in the level without a running object.
        try {
            RavuObjectRef* root = editor.game->LoadRavuObjectHierarchy(
                editor.LevelData->objects.At(id), *parent.layer, *transform, order);
            if (group) AddRendererReferences(*group, std::vector(root->renderers));
            editor.visuals->ShowEditorInfoRecursive(id, true);
        } catch (...) {
            Log::Error("object " + std::to_string(id) + " can't be shown: " + Log::CurrentException());
        }
    }
    UpdateObjectOrder(parent.layer->sortingLayer);
}

// What lies deepest goes first, so that each has its view as long as it lives.
void ObjectTree::Unload(std::span<const std::shared_ptr<RavuObjectData>> objects) {
    std::vector<int32_t> doorIds;
    // Backwards through a list that has parents before children, as Collect makes it.
    for (size_t n = objects.size(); n-- > 0;) {
        const int32_t id = objects[n]->id;
        if (TypeOf(*objects[n]) == RavuPrefabType::DOOR) doorIds.push_back(id);
        editor.LevelData->objects.Remove(id);
        // The view goes before the object, since the entity is reached through the running object.
        if (RavuObjectRef* running = FindRunning(id); running && running->entity) {
            editor.gameRenderer->RemoveEntityView(*running->entity);
        }
        editor.game->RemoveRavuObject(id);
    }
    // Waits until all objects are gone, so that the links are worked out without any of the doors
    // being removed.
    for (int32_t id : doorIds) editor.visuals->ShowLinksTo(id);
    UpdateObjectOrder();
}

// The running children are kept and hung into the new group, not built again. Neither this nor
// TakeOutOfGroup changes the id lists, and the children's records must already hold their places
// within the new parent. Without a running parent or a known template only the record is entered.
void ObjectTree::PutIntoGroup(
    const ObjectParent& parent, const std::shared_ptr<RavuObjectData>& group,
    const ObjectDataList& children) {
    editor.LevelData->objects.Set(group->id, group);
    Object* transform = TransformOf(parent);
    const auto* prefab = GetLevelCatalogue().ravuPrefabs.Find(group->prefabId);
    if (!transform || !prefab) return;
    RavuObjectRef* running = editor.game->AddRavuObject(group, *prefab, parent.layer.get(), *transform, 0);
    for (const std::shared_ptr<RavuObjectData>& child : children) {
        if (RavuObjectRef* moved = MoveInto(*running->transform, child)) {
            running->renderers.insert(
                running->renderers.end(), moved->renderers.begin(), moved->renderers.end());
        }
    }
}

// The children leave first: what is still in the group goes with it.
void ObjectTree::TakeOutOfGroup(const ObjectParent& parent, int32_t groupId, const ObjectDataList& children) {
    if (Object* transform = TransformOf(parent)) {
        for (const std::shared_ptr<RavuObjectData>& child : children) MoveInto(*transform, child);
    }
    editor.LevelData->objects.Remove(groupId);
    editor.game->RemoveRavuObject(groupId);
}

RavuObjectRef* ObjectTree::MoveInto(Object& transform, const std::shared_ptr<RavuObjectData>& object) {
    RavuObjectRef* running = FindRunning(object->id);
    if (!running) return nullptr;
    // The record passed in may be another one than before, and later walks read childrenIds
    // through the running object.
    running->objectData = object;
    running->transform->SetParent(transform);
    // Comes after SetParent, as the stored place, scale and rotation are meant within the new
    // parent.
    ShowPlace(*object);
    return running;
}

void ObjectTree::ShowPlace(const RavuObjectData& object) {
    RavuObjectRef* running = FindRunning(object.id);
    if (!running) return;
    running->transform->SetLocalPosition(object.pos);
    running->transform->SetLocalScale(object.scale);
    running->transform->SetLocalEuler({0, 0, object.rotation});
}

void ObjectTree::ShowAnew(const RavuObjectData& object) {
    RavuObjectRef* running = FindRunning(object.id);
    if (!running) return;
    editor.game->InitializeRavuObjectProperties(*running, RavuObjectUpdate::ALL);
    editor.visuals->ShowEditorInfo(*running, false);
}

void ObjectTree::ShowPatternAnew(int32_t patternId) {
    const LevelData& level = *editor.LevelData;
    for (const auto& [id, object] : level.objects) {
        const RavuObjectRef* running = FindRunning(id);
        if (running && running->GetIntProperty(RavuPrefabPropertyId::PATTERN, level) == patternId) {
            ShowAnew(*object);
        }
    }
}

void ObjectTree::ShowWithPrefab(const RavuObjectData& object) {
    RavuObjectRef* running = FindRunning(object.id);
    const auto* prefab = GetLevelCatalogue().ravuPrefabs.Find(object.prefabId);
    if (!running || !prefab) return;
    // With the same parts underneath, the running object is kept and only its properties are set
    // again.
    if (running->prefab->prefab == (*prefab)->prefab) {
        running->prefab = *prefab;
        return ShowAnew(object);
    }
    // Its parts are others: it is built again in its place.
    const auto parent = ParentOf(object);
    if (!parent) return;
    if (running->entity) editor.gameRenderer->RemoveEntityView(*running->entity);
    editor.game->RemoveRavuObject(object.id);
    // Between removal and Load: the old references are empty by now, and Load adds the new ones to
    // the same lists.
    if (parent->group) ForgetRenderers(parent->group->id);
    Load(*parent, {{object.id}});
}

// Goes down to the children because moving a group moves them as drawn, though their own records
// stay the same. An object that isn't running ends the walk on its branch.
void ObjectTree::CheckInitOnTransformChangeRecursive(int32_t objectId) {
    RavuObjectRef* running = FindRunning(objectId);
    if (!running) return;
    if (running->prefab->initOnTransformChange) {
        editor.game->InitializeRavuObjectProperties(*running, RavuObjectUpdate::ALL);
    }
    editor.visuals->ShowEditorInfo(*running, false);
    for (int32_t childId : running->objectData->childrenIds) CheckInitOnTransformChangeRecursive(childId);
}

// --- Drawing ----------------------------------------------------------------------------------------------

void ObjectTree::ApplyOrder() {
    for (ObjectSortingLayer layer : {ObjectSortingLayer::BACKGROUND, ObjectSortingLayer::FOREGROUND}) {
        // Many changes cost one numbering, and a sorting layer that nothing touched costs none.
        if (std::exchange(isOrderStale[size_t(layer)], false)) ApplyOrder(layer);
    }
}

void ObjectTree::ApplyOrder(ObjectSortingLayer sortingLayer) {
    // One count runs through all layers of this sorting layer, so a later layer lies in front of
    // an earlier one. Background and foreground each start at 0.
    int32_t order = 0;
    for (const std::shared_ptr<RavuLayer>& layer : editor.LevelData->layers) {
        if (layer->sortingLayer != sortingLayer) continue;
        for (int32_t id : layer->objectIds) UpdateObjectOrderRecursive(id, order);
    }
}

void ObjectTree::UpdateObjectOrderRecursive(int32_t objectId, int32_t& order) {
    RavuObjectRef* running = FindRunning(objectId);
    if (!running) return;
    // Groups use up no number: for a group with 7 and 8, followed by 6, the numbers are 0, 1 and
    // 2. Depths are local, so one on the group would add to those of its children.
    if (running->prefab->info->type != RavuPrefabType::GROUP) {
        const Vector3 place = running->transform->LocalPosition();
        const float depth = Game::GetZPos(order++);
        if (place.z != depth) running->transform->SetLocalPosition(Vector3(place.x, place.y, depth));
    }
    for (int32_t childId : running->objectData->childrenIds) UpdateObjectOrderRecursive(childId, order);
}

// Visits only what lies right in the layer. That is enough because a group's list also holds the
// renderers of what is below it, which AddRendererReferences keeps up.
void ObjectTree::UpdateObjectSortingLayer(const RavuLayer& layer) {
    const SortingLayer sortingLayer = SortingLayer::Named(GetLayerName(layer.sortingLayer));
    for (int32_t id : layer.objectIds) {
        RavuObjectRef* running = FindRunning(id);
        if (!running) continue;
        for (const Ref<Renderer>& renderer : running->renderers) {
            // References may be empty until ForgetRenderers drops them.
            if (renderer) renderer->SetSortingLayer(sortingLayer);
        }
        std::vector<SortingGroup*> groups;
        running->transform->CollectInTree(groups, true);
        for (SortingGroup* group : groups) group->SetSortingLayer(sortingLayer);
    }
}

// A running group and all groups around it.
template <class Change>
void ObjectTree::ForGroups(RavuObjectRef* group, Change&& change) {
    while (group && group->transform) {
        change(group->renderers);
        // The walk ends where the parent's transform belongs to no object, as with a layer.
        group = editor.game->GetRavuObject(group->transform->Parent());
    }
}

// Each group around has to learn of the new renderers too, or UpdateObjectSortingLayer would miss
// them when it starts from the outermost one.
void ObjectTree::AddRendererReferences(RavuObjectRef& group, const std::vector<Ref<Renderer>>& renderers) {
    ForGroups(&group, [&](std::vector<Ref<Renderer>>& shown) {
        shown.insert(shown.end(), renderers.begin(), renderers.end());
    });
}

void ObjectTree::ForgetRenderers(int32_t groupId) {
    ForGroups(FindRunning(groupId), [](std::vector<Ref<Renderer>>& shown) {
        std::erase_if(shown, [](const Ref<Renderer>& renderer) { return !renderer; });
    });
}

}
