/*
 * Rearranges the selected objects under their common parent and turns each change into one step of
 * the history. Grouping, ungrouping and reordering take a reference to the parent's list of ids,
 * keep a copy of it as the state before, edit the list in place and then have the tree renew the
 * order of drawing. That list runs from back to front. Centring a pivot moves an object one way
 * and its contents the other way, so nothing seems to move. Operations check MayEdit and the depth
 * of groups before they touch the data.
 */
#include "src/features/editor/objects/ObjectGroups.h"

#include <algorithm>

#include "src/client/audio/Audio.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

// Gives the first group template of the catalogue. A catalogue without one is an error, as no
// group could be made at all.
std::shared_ptr<const RavuPrefab> FindGroupPrefab() {
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (prefab->info->type == RavuPrefabType::GROUP) return prefab;
    }
    throw MissingValueError("the catalogue has no template of a group");
}

template <class Points>
Vector2 CenterOf(const Points& points) {
    // The middle of the bounding box, not the average: for x values of 0, 1 and 10 it is 5. Many
    // points close together don't pull it to their side.
    Bounds bounds;
    for (Vector2 point : points) bounds.Add(Vector3(point));
    return bounds.Center().XY();
}

std::vector<Vector2> PlacesOf(const ObjectDataList& objects) {
    std::vector<Vector2> places;
    for (const auto& object : objects) places.push_back(object->pos);
    return places;
}

// Groups come before what is in them.
int HeightOf(const ObjectDataList& objects) {
    // A parent that isn't in the list counts as height 0, so the result is relative to the top of
    // the list. A group holding a group holding an object gives 1, 2 and 3. If a child came before
    // its group, it would be counted as a root.
    OrderedMap<int32_t, int> heights;
    int highest = 0;
    for (const auto& object : objects) {
        const int height = heights.GetOr(object->parentId, 0) + 1;
        heights.Set(object->id, height);
        highest = std::max(highest, height);
    }
    return highest;
}

}

// The parent of all that is selected. Tells the player when they are in several layers.
std::optional<ObjectParent> ObjectGroups::RequireParent() const {
    const ObjectSelection& selection = *editor.selection;
    // Inside an entered group the group itself is the parent, and no layer has to be worked out
    // from the selection.
    if (selection.ActiveObjectId != 0) return editor.tree->FindParent(0, selection.ActiveObjectId);
    if (const auto layer = editor.properties->GetSelectionUniqueLayer()) return ObjectParent{layer, nullptr};
    ShowToast("same_layer_required");
    return {};
}

// --- Groups -----------------------------------------------------------------------------------------------

int ObjectGroups::DepthOf(int32_t objectId) const {
    // Climbs the parents until an id isn't found, as for objects directly in a layer. Such an
    // object has depth 1, and one inside a group there has depth 2.
    const auto object = editor.tree->Find(objectId);
    return object ? 1 + DepthOf(object->parentId) : 0;
}

bool ObjectGroups::CheckDepth(const ObjectParent& parent, const ObjectDataList& objects, int around) const {
    // For a parent at depth 2, one new group around and objects of height 3 the sum is 6, which
    // the limit must allow. A plain object also counts as 1.
    if (DepthOf(parent.GroupId()) + around + HeightOf(objects) <= ObjectTree::DEEPEST_GROUP) return true;
    ShowToast("groups_too_deep");
    return false;
}

void ObjectGroups::GroupSelection() {
    OrderedSet<int32_t>& selected = editor.selection->Selection;
    if (selected.IsEmpty() || !editor.MayEdit()) return;
    const auto parent = RequireParent();
    if (!parent) return;
    const std::vector<int32_t> chosen(selected.begin(), selected.end());
    // The 1 stands for the new group. This comes before the first edit, so a refusal leaves
    // nothing to undo.
    if (!CheckDepth(*parent, editor.tree->Collect(chosen), 1)) return;

    std::vector<int32_t>& ids = parent->Ids();
    const std::vector<int32_t> before = ids;
    ObjectDataList children;
    // Walks the parent's list and not the selection, so the children keep their order of drawing
    // whatever the order in which they were selected.
    for (size_t n = 0; n < before.size(); ++n) {
        if (selected.Has(before[n])) children.push_back(editor.tree->Find(before[n]));
    }
    if (children.empty()) return;
    const auto frontmost = std::ranges::find(ids, children.back()->id);
    // The group goes where the frontmost child was, counted without the children. In [a, B, c, D,
    // e] with B and D selected that is 3 + 1 - 2 = 2, and after the removal the list becomes [a,
    // c, G, e].
    const size_t place = size_t(frontmost - ids.begin()) + 1 - children.size();
    std::erase_if(ids, [&](int32_t id) { return selected.Has(id); });

    const Vector2 center = CenterOf(PlacesOf(children));
    auto group = std::make_shared<RavuObjectData>();
    group->id = editor.tree->GetNextObjectId();
    group->prefabId = FindGroupPrefab()->id;
    group->pos = center;
    group->scale = {1, 1};
    group->layerId = parent->layer->id;
    group->parentId = parent->GroupId();
    // Its cells go on where those around it are.
    const Vector2 inGrid = center + editor.GetGridOffset();
    group->properties.Set(
        RavuPrefabPropertyId::GRID_OFFSET,
        RavuPropertyValue::Vector(EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(inGrid)) - inGrid));

    // The former state has to be taken before the loop moves the children, and the new one after
    // it. The group is copied after the loop too, so that its record includes childrenIds.
    GroupEditorHistoryChange::Change change{.prevGroupChildren = children};
    for (const auto& child : children) {
        child->pos = child->pos - center;
        child->parentId = group->id;
        group->childrenIds.push_back(child->id);
    }
    ids.insert(ids.begin() + std::ptrdiff_t(place), group->id);
    change.groupObjectData = CopyRecord(group);
    change.newGroupChildren = children;
    editor.tree->PutIntoGroup(*parent, group, children);
    editor.tree->UpdateObjectOrder(parent->layer->sortingLayer);
    // This is the live selection, so Finish records the group as what is selected after the step.
    selected = {group->id};
    Finish(true, *parent, before, {std::move(change)});
}

void ObjectGroups::UngroupSelection() {
    OrderedSet<int32_t>& selected = editor.selection->Selection;
    if (selected.IsEmpty() || !editor.MayEdit()) return;
    const auto parent = RequireParent();
    if (!parent) return;

    std::vector<int32_t>& ids = parent->Ids();
    const std::vector<int32_t> before = ids;
    std::vector<int32_t> after;
    std::vector<GroupEditorHistoryChange::Change> changes;
    // Runs over the copy, because the selection changes on the way. Children take the place of
    // their group: [a, G, d] with b and c in G becomes [a, b, c, d]. A group among the children
    // stays a group.
    for (int32_t id : before) {
        const auto group = selected.Has(id) ? editor.tree->Find(id) : nullptr;
        if (!group || editor.tree->TypeOf(*group) != RavuPrefabType::GROUP) {
            after.push_back(id);
            continue;
        }
        const ObjectDataList children = editor.tree->FindAll(group->childrenIds);
        GroupEditorHistoryChange::Change change{CopyRecord(group), children, {}};
        for (const auto& child : children) {
            // Carries the child from the group's space into that of the group's parent: scaled,
            // turned, then moved. With the group at (10, 0), scale 2 and rotation 180, a child at
            // (1, 0) goes to (2, 0), then (-2, 0), and ends at (8, 0).
            child->pos = group->pos + Rotated(child->pos * group->scale, group->rotation);
            child->scale = group->scale * child->scale;
            child->rotation += group->rotation;
            child->userPrefabObjectId = 0;
            child->parentId = group->parentId;
            after.push_back(child->id);
            selected.Add(child->id);
        }
        change.newGroupChildren = children;
        selected.Remove(id);
        editor.tree->TakeOutOfGroup(*parent, id, children);
        changes.push_back(std::move(change));
    }
    if (changes.empty()) return;
    // Must precede the next two calls: the order of drawing is renewed from the new list, and
    // Finish reads it as the state after.
    ids = std::move(after);
    editor.tree->UpdateObjectOrder(parent->layer->sortingLayer);
    Finish(false, *parent, before, std::move(changes));
}

void ObjectGroups::Finish(
    bool group, const ObjectParent& parent, const std::vector<int32_t>& before,
    std::vector<GroupEditorHistoryChange::Change> changes) {
    // The parent's list is read here as the new order, so callers have to be done with it.
    editor.AddChange(GroupEditorHistoryChange{
        .group = group,
        .layerId = parent.layer->id,
        .parentObjectId = parent.GroupId(),
        .objectIds = {before, parent.Ids()},
        .changes = std::move(changes)});
    editor.AddSelectionChange();
    editor.RegisterChange(group ? "editor_change_group" : "editor_change_ungroup", true);
    editor.selection->UpdateSelection();
}

void ObjectGroups::DeleteSelection() {
    OrderedSet<int32_t>& selected = editor.selection->Selection;
    if (selected.IsEmpty() || !editor.MayEdit()) return;
    // The ids are handed over as a list of their own, and the selection is cleared after the
    // objects are gone but within the same step.
    editor.tree->Delete({selected.begin(), selected.end()});
    selected.Clear();
    editor.AddSelectionChange();
    editor.RegisterChange("editor_change_delete_selection", true);
    editor.selection->UpdateSelection();
    Audio::PlaySound(editor.deleteAudioPreset);
}

// --- Order ------------------------------------------------------------------------------------------------

void ObjectGroups::Reorder(const std::function<void(std::vector<int32_t>&, const Selected&)>& move) {
    const OrderedSet<int32_t>& selected = editor.selection->Selection;
    if (selected.IsEmpty() || !editor.MayEdit()) return;
    const auto parent = RequireParent();
    if (!parent) return;
    std::vector<int32_t>& ids = parent->Ids();
    const std::vector<int32_t> before = ids;
    // The function changes the list in place. If the order comes out the same, for instance when
    // the selection is already at the top, no step is registered.
    move(ids, [&](int32_t id) { return selected.Has(id); });
    if (ids == before) return;
    editor.tree->UpdateObjectOrder(parent->layer->sortingLayer);
    editor.AddChange(ChangeOrderEditorHistoryChange{
        .layerId = parent->layer->id, .parentObjectId = parent->GroupId(), .objectIds = {before, ids}});
    editor.RegisterChange("editor_change_order_change", true);
}

void ObjectGroups::OrderBottom() {
    Reorder([](auto& ids, const Selected& isSelected) {
        // Being stable, it keeps the order within both halves: [a, B, c, D] with B and D selected
        // becomes [B, D, a, c].
        std::stable_partition(ids.begin(), ids.end(), isSelected);
    });
}

void ObjectGroups::OrderTop() {
    Reorder([](auto& ids, const Selected& isSelected) {
        std::stable_partition(ids.begin(), ids.end(), std::not_fn(isSelected));
    });
}

// One step. Those that are packed at the end already stay, and nobody jumps over them.
void ObjectGroups::OrderDown() {
    Reorder([](auto& ids, const Selected& isSelected) {
        // Going from back to front lets neighbours move as one: [a, B, C, d] becomes [B, a, C, d]
        // and then [B, C, a, d]. The other direction would carry a single object all the way down.
        for (size_t n = 1; n < ids.size(); ++n) {
            if (isSelected(ids[n]) && !isSelected(ids[n - 1])) std::swap(ids[n], ids[n - 1]);
        }
    });
}

void ObjectGroups::OrderUp() {
    Reorder([](auto& ids, const Selected& isSelected) {
        // Runs from the front for the same reason, mirrored: [a, B, C, d] becomes [a, B, d, C] and
        // then [a, d, B, C]. The condition also ends the loop at once for an empty list.
        for (size_t n = ids.size(); n-- > 1;) {
            if (isSelected(ids[n - 1]) && !isSelected(ids[n])) std::swap(ids[n], ids[n - 1]);
        }
    });
}

// --- Pivots -----------------------------------------------------------------------------------------------

void ObjectGroups::CenterPivot() {
    if (!editor.MayEdit()) return;
    for (int32_t id : editor.selection->Selection) {
        const auto object = editor.tree->Find(id);
        if (!object) continue;
        const RavuPrefabType type = editor.tree->TypeOf(*object);
        if (type == RavuPrefabType::GROUP) CenterGroup(*object);
        if (IsShape(type)) CenterShape(*object);
    }
    editor.selection->UpdateSelectionPivot();
    // The edits of all the objects are gathered into one step, and a selection without groups or
    // shapes registers none.
    if (editor.HistoryHasChanges()) editor.RegisterChange("editor_change_edit_pivot", true);
}

void ObjectGroups::MoveBy(RavuObjectData& object, Vector2 way) {
    object.pos = object.pos + way;
    editor.tree->ShowPlace(object);
}

void ObjectGroups::CenterGroup(RavuObjectData& group) {
    const ObjectDataList children = editor.tree->FindAll(group.childrenIds);
    const Vector2 center = CenterOf(PlacesOf(children));
    // The centre is in the group's space, so it is scaled and turned before it moves the group,
    // while the children go back by the plain centre. A group at x = 10 with scale 2 and a centre
    // of 3 moves to 16, and a child at 3 moves to 0. The child is seen at 16 before and after.
    editor.tree->Edit(group, [&] { MoveBy(group, Rotated(center * group.scale, group.rotation)); });
    for (const auto& child : children) {
        editor.tree->Edit(*child, [&] { MoveBy(*child, -center); });
    }
}

void ObjectGroups::CenterShape(RavuObjectData& shape) {
    const VectorListsPtr paths = shape.GetVectorListsProperty(RavuPrefabPropertyId::PATHS, nullptr);
    if (!paths) return;
    std::vector<Vector2> points;
    // The points of all paths go into one box, so holes and separate parts keep their places
    // relative to each other.
    for (const auto& path : *paths) points.insert(points.end(), path.begin(), path.end());
    const Vector2 center = CenterOf(points);
    editor.tree->Edit(shape, [&] {
        MoveBy(shape, Rotated(center * shape.scale, shape.rotation));
        for (auto& path : *paths) {
            for (Vector2& point : path) point = point - center;
        }
        // The points themselves have changed, so showing the new place, as MoveBy does, isn't
        // enough.
        editor.tree->ShowAnew(shape);
    });
}

}
