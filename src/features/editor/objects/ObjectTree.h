// The objects of the edited level as a tree: groups in layers, objects in groups. It keeps the records of the
// level and the running game alike while objects come, go and change their places.
//
// Everything that is created or deleted goes through Create and Delete, which record it in the step under
// way. Levels come from strangers: records that the game couldn't build have no running object, and every
// walk skips them.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "src/features/editor/objects/EditorHistoryChanges.h"
#include "src/shared/level/objects/RavuPrefabType.h"

namespace Brastel {

class Object;
class RavuEditorScreen;
class Renderer;
struct RavuObjectRef;
struct RavuPrefab;

// Where objects stand: in a group, or right in a layer.
struct ObjectParent {
    std::shared_ptr<RavuLayer> layer;
    std::shared_ptr<RavuObjectData> group;  // null: right in the layer

    std::vector<int32_t>& Ids() const { return group ? group->childrenIds : layer->objectIds; }
    int32_t GroupId() const { return group ? group->id : 0; }
};

using ObjectDataList = RecordList<RavuObjectData>;
using IdChanges = OrderedMap<int32_t, int32_t>;  // from old ids to new ones

class ObjectTree {
public:
    explicit ObjectTree(RavuEditorScreen& editor) : editor(editor) {}

    static constexpr int DEEPEST_GROUP = 60;  // the game builds no deeper ones
    // Makes a level that was just opened a tree: ids that name nothing, a second time the same, something
    // around themselves, or what lies too deep, leave the lists.
    static void Mend(LevelData& level);

    // --- Who is where
    std::shared_ptr<RavuObjectData> Find(int32_t objectId) const;  // null for an unknown id
    RavuObjectRef* FindRunning(int32_t objectId) const;            // null when the game has no such object
    RavuPrefabType TypeOf(const RavuObjectData& object) const;     // GROUP for an unknown template
    std::optional<ObjectParent> FindParent(int32_t layerId, int32_t parentObjectId) const;
    std::optional<ObjectParent> ParentOf(const RavuObjectData& object) const;
    // Takes new objects: the entered group, else the active layer. Null when that is hidden or locked.
    std::optional<ObjectParent> FindActiveParent() const;
    std::optional<ObjectParent> RequireActiveParent() const;  // tells the player why there is none
    // The objects and all below them, one level after the other; the given ones come first.
    ObjectDataList Collect(std::span<const int32_t> objectIds) const;
    ObjectDataList Collect(int32_t objectId) const { return Collect(std::span(&objectId, 1)); }
    ObjectDataList FindAll(std::span<const int32_t> objectIds) const;  // only these
    // What can be touched there: right in the group, or with 0 in the layers that are neither hidden nor
    // locked. The foremost; 0 for none.
    int32_t FindAt(Vector2 worldPos, int32_t groupId);
    int32_t FindUnderFinger(Vector2 worldPos, int32_t groupId);  // which needn't hit it to the point
    std::vector<int32_t> FindIn(Vector2 startPos, Vector2 endPos, int32_t groupId);

    // --- Places, as they are drawn: layers may follow the camera
    Object* TransformOf(const ObjectParent& parent) const;  // null while the game lacks it
    static Vector2 ToLocal(const Object& space, Vector2 worldPos);
    static Vector2 ToWorld(const Object& space, Vector2 localPos);

    // --- Coming and going
    // Copies for the parent, with new ids, or with the wanted ones where these are free. All references among
    // the copies follow; those to other objects stay.
    ObjectDataList CopyFor(
        const ObjectParent& parent, const ObjectDataList& sources, IdChanges& idChanges,
        const IdChanges& wantedIds = {});
    // The same for the objects of a template, linked to it. They have to be a tree, which levels don't
    // assure.
    static bool IsTree(const ObjectDataList& objects);
    ObjectDataList CopyUserPrefab(
        const ObjectParent& parent, const RavuUserPrefab& userPrefab, IdChanges& idChanges,
        const IdChanges& wantedIds = {});
    static void ReplaceIdsInProperties(RavuObjectData& object, const IdChanges& idChanges);
    int32_t GetNextObjectId() const;
    // The roots go in front of all that stands in the parent.
    void Create(
        const ObjectParent& parent, const ObjectDataList& objects, const std::vector<int32_t>& rootObjectIds);
    void Delete(const std::vector<int32_t>& objectIds);  // with all below them
    // Changes one object where it stands, and records that as well.
    void Edit(RavuObjectData& object, const std::function<void()>& change);

    // --- The running game. Records have to be in the level.
    void Load(const ObjectParent& parent, std::span<const int32_t> rootObjectIds);
    void Unload(std::span<const std::shared_ptr<RavuObjectData>> objects);  // and out of the level
    void PutIntoGroup(
        const ObjectParent& parent, const std::shared_ptr<RavuObjectData>& group,
        const ObjectDataList& children);
    void TakeOutOfGroup(const ObjectParent& parent, int32_t groupId, const ObjectDataList& children);
    void ShowPlace(const RavuObjectData& object);
    void ShowAnew(const RavuObjectData& object);        // all of its look
    void ShowPatternAnew(int32_t patternId);            // on all objects that are filled with it
    void ShowWithPrefab(const RavuObjectData& object);  // it has another template of its kind
    void CheckInitOnTransformChangeRecursive(int32_t objectId);

    // --- Drawing
    // Later in its list is further in front. The depths follow before the next frame is drawn, and before
    // anything is looked up by them.
    void UpdateObjectOrder() { isOrderStale[0] = isOrderStale[1] = true; }
    void UpdateObjectOrder(ObjectSortingLayer layer) { isOrderStale[size_t(layer) % 2] = true; }
    void ApplyOrder();
    void UpdateObjectSortingLayer(const RavuLayer& layer);
    // What a running group and all groups around it show.
    void AddRendererReferences(RavuObjectRef& object, const std::vector<Ref<Renderer>>& renderers);
    void ForgetRenderers(int32_t groupId);  // those that are gone

    // Puts the records into the order of the tree, so that equal levels have equal files.
    void ArrangeRecords();

private:
    RavuObjectRef* MoveInto(Object& transform, const std::shared_ptr<RavuObjectData>& object);
    template <class Change>
    void ForGroups(RavuObjectRef* group, Change&& change);
    void ApplyOrder(ObjectSortingLayer layer);
    void UpdateObjectOrderRecursive(int32_t objectId, int32_t& order);

    RavuEditorScreen& editor;
    bool isOrderStale[2] = {};
};

}
