/*
 * Keeps the set of selected objects and marks it with a tint, a frame and a pivot. Picking by
 * point or box changes only the set; UpdateSelection then drops what no longer exists, moves the
 * tint from the previous set to the present one and places the markers. PickPoint, PickBox and
 * SetTint keep no state of their own and serve the picking of links as well. The bounds of the
 * frame are measured again only when the selection has been reshaped.
 */
#include "src/features/editor/objects/ObjectSelection.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "src/client/audio/Audio.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/core/Colors.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/SolidParts.h"

namespace Brastel {

// --- The rules --------------------------------------------------------------------------------------------

bool PickPoint(OrderedSet<int32_t>& picks, int32_t hitObjectId, bool additive) {
    // An id of 0 means that nothing was hit. The result tells whether the set changed. From {3,
    // 5}, hitting 5 gives {3} when additive and {5} otherwise; hitting nothing empties the set
    // unless additive.
    if (hitObjectId == 0) {
        if (additive || picks.IsEmpty()) return false;
        picks.Clear();
        return true;
    }
    if (additive) {
        if (!picks.Remove(hitObjectId)) picks.Add(hitObjectId);
        return true;
    }
    if (picks.Count() == 1 && picks.Has(hitObjectId)) return false;
    picks = {hitObjectId};
    return true;
}

bool PickBox(OrderedSet<int32_t>& picks, const std::vector<int32_t>& hitObjectIds, bool additive) {
    const OrderedSet<int32_t> before = picks;
    // Equal counts with every hit already picked mean equal sets, provided that no id comes twice
    // among the hits.
    const bool isSame = hitObjectIds.size() == picks.Count() &&
                        std::ranges::all_of(hitObjectIds, [&](int32_t id) { return picks.Has(id); });
    if (isSame) return false;
    if (!additive) picks.Clear();
    for (int32_t id : hitObjectIds) picks.Add(id);
    // An additive box only adds, so the count shows whether it did: {1, 2} with hits 2 and 3 grows
    // to three, while a hit on 2 alone changes nothing. Without additive, the sets are known to
    // differ by now.
    return picks.Count() != before.Count() || !additive;
}

void SetTint(const RavuObjectRef* object, bool marked) {
    // Callers pass on what FindRunning returns without checking it, so null has to be accepted.
    if (!object) return;
    const Color tint = marked ? GetColors().selectionTintColor : Color::Clear();
    for (const Ref<Renderer>& renderer : object->renderers) {
        if (renderer && !(renderer->Tint() == tint)) renderer->SetTint(tint);  // else it is drawn anew
    }
}

// --- Selecting --------------------------------------------------------------------------------------------

bool ObjectSelection::IsSelectAdditive() const { return SelectAdditive || Input::Current().IsControlHeld(); }

// Neither records nor shows the change. When this returns true, that is left to the caller, as
// with SelectBox.
bool ObjectSelection::SelectPoint(Vector2 worldPos) {
    return PickPoint(Selection, editor.tree->FindUnderFinger(worldPos, ActiveObjectId), IsSelectAdditive());
}

bool ObjectSelection::SelectBox(Vector2 startPos, Vector2 endPos) {
    return PickBox(Selection, editor.tree->FindIn(startPos, endPos, ActiveObjectId), IsSelectAdditive());
}

void ObjectSelection::SelectAll() {
    if (!editor.MayEdit()) return;
    const size_t before = Selection.Count();
    // Only objects that are running can be added; what was selected before stays.
    auto add = [&](const std::vector<int32_t>& ids) {
        for (int32_t id : ids) {
            if (editor.tree->FindRunning(id)) Selection.Add(id);
        }
    };
    // Inside an open group its direct children are taken, whatever the state of the layer;
    // otherwise the objects listed by each layer that is neither hidden nor locked.
    if (const auto group = ActiveObjectId != 0 ? editor.tree->Find(ActiveObjectId) : nullptr) {
        add(group->childrenIds);
    } else {
        for (const std::shared_ptr<RavuLayer>& layer : editor.LevelData->layers) {
            if (!layer->hidden && !layer->locked) add(layer->objectIds);
        }
    }
    // The set can only have grown, so an equal count means that there is nothing to record or
    // show.
    if (Selection.Count() == before) return;
    editor.RegisterSelectionChange();
    UpdateSelection();
    Audio::PlaySound(editor.selectAudioPreset);
}

void ObjectSelection::ClearSelection() {
    if (!editor.MayEdit()) return;
    Selection.Clear();
    editor.RegisterSelectionChange();
    UpdateSelection();
}

bool ObjectSelection::SelectionContainsRecursive(RavuPrefabType prefabType) const {
    const std::vector<int32_t> ids(Selection.begin(), Selection.end());
    return std::ranges::any_of(editor.tree->Collect(ids), [&](const auto& object) {
        return editor.tree->TypeOf(*object) == prefabType;
    });
}

// --- Showing it -------------------------------------------------------------------------------------------

void KeepExisting(OrderedSet<int32_t>& ids, const ObjectTree& tree) {
    for (int32_t id : ids) {
        if (!tree.Find(id)) ids.Remove(id);
    }
}

void ObjectSelection::UpdateSelection() {
    const ObjectTree& tree = *editor.tree;
    // Comes first, because the layer is read below from the first selected object without a check
    // for null.
    KeepExisting(Selection, tree);
    if (ActiveObjectId != 0 && !tree.Find(ActiveObjectId)) ActiveObjectId = 0;
    editor.picking->DropMissing();

    // Compared with what was marked last time, since the set itself no longer knows what has left
    // it.
    for (int32_t id : prevSelection) {
        if (!Selection.Has(id)) SetTint(tree.FindRunning(id), false);
    }
    for (int32_t id : Selection) {
        // What undo has made anew isn't marked yet, though it was selected before.
        SetTint(tree.FindRunning(id), true);
    }
    // The first selected object decides the layer; 0 stands for an empty selection.
    SelectionLayerId = Selection.IsEmpty() ? 0 : tree.Find(*Selection.begin())->layerId;
    prevSelection = Selection;
    prevActiveObjectId = ActiveObjectId;
    UpdateSelectionPivot();
    editor.UpdateUI();
}

void ObjectSelection::UpdateSelectionPivot() {
    Bounds places;
    for (int32_t id : Selection) {
        if (const auto object = editor.tree->Find(id)) places.Add(Vector3(object->pos));
    }
    // The middle of the box around the places, not their average: x values of 0, 2 and 10 give 5,
    // not 4. It is in the space of the parent, like the places themselves.
    selectionPivot = places.Center().XY();
    Reshaped();
    UpdateMarkers();
}

void ObjectSelection::UpdateSelectionBounds() {
    selectionBounds = {};
    for (int32_t id : Selection) {
        const RavuObjectRef* running = editor.tree->FindRunning(id);
        if (!running) continue;
        for (const Ref<Renderer>& renderer : running->renderers) {
            // Hidden or non-solid parts don't widen the frame. If nothing counts, the bounds stay
            // empty and UpdateMarkers hides the frame.
            const bool isSeen = renderer && IsSolid(*renderer) && renderer->object->IsActiveInTree();
            if (isSeen) selectionBounds.Add(renderer->WorldBounds());
        }
    }
}

void ObjectSelection::UpdateMarkers() {
    // The flag is cleared as it is read, so calls without a new shape skip the walk through all
    // renderers. This must come before the bounds are tested below.
    if (std::exchange(isReshaped, false)) UpdateSelectionBounds();
    const Object* space = GetActiveTransform();
    const bool isSelected = space && !Selection.IsEmpty() && areMarksShown && !editor.picking->SelectLink;
    editor.pivotMarker->SetActive(isSelected);
    editor.selectionFrame->object->SetActive(isSelected && !selectionBounds.empty);
    if (isSelected) {
        editor.pivotMarker->SetPosition(ObjectTree::ToWorld(*space, selectionPivot));
        UpdateFrame(*space);
    }
    // The marker of the open group doesn't depend on a selection; it sits at the group's own
    // origin.
    const RavuObjectRef* group =
        ActiveObjectId != 0 && areMarksShown ? editor.tree->FindRunning(ActiveObjectId) : nullptr;
    editor.parentPivotMarker->SetActive(group != nullptr);
    if (group) editor.parentPivotMarker->SetPosition(ObjectTree::ToWorld(*group->transform, {}));
}

void ObjectSelection::UpdateFrame(const Object& space) {
    constexpr float MARGIN = 0.35f;
    // The margin grows with the zoom factor: a factor of 2 gives 0.7.
    const float margin = MARGIN * editor.canvas->ZoomFactor();
    // The corners are in world space; they go into the parent's space, lose their depth there and
    // are converted back for drawing.
    auto drawn = [&](Vector3 corner) { return ObjectTree::ToWorld(space, space.ToLocal(corner).XY()); };
    editor.canvas->Stretch(
        *editor.selectionFrame, drawn(selectionBounds.min) - Vector2(margin, margin),
        drawn(selectionBounds.max) + Vector2(margin, margin));
}

Object* ObjectSelection::GetActiveTransform() const {
    const ObjectTree& tree = *editor.tree;
    // The parent of the selection comes first, then the active layer. Null when there is neither,
    // which UpdateMarkers takes as nothing to show.
    if (const auto parent = tree.FindParent(SelectionLayerId, ActiveObjectId))
        return tree.TransformOf(*parent);
    const auto layer = editor.LevelData->GetActiveRavuLayer();
    return layer ? tree.TransformOf({layer, nullptr}) : nullptr;
}

void ObjectSelection::Reset() {
    // Goes by the previous set, which is what UpdateSelection last marked, and has to run before
    // that set is cleared.
    for (int32_t id : prevSelection) SetTint(editor.tree->FindRunning(id), false);
    Selection.Clear();
    prevSelection.Clear();
    SelectionLayerId = ActiveObjectId = prevActiveObjectId = 0;
    selectionPivot = {};
}

void ObjectSelection::ShowMarks(bool value) {
    // The selection itself stays, so showing the marks again brings back the same objects. The
    // flag must be set before UpdateMarkers reads it.
    areMarksShown = value;
    ShowTint(value);
    UpdateMarkers();
}

void ObjectSelection::ShowTint(bool value) {
    // Leaves the frame and the pivot alone; the picking of links uses it to hide and restore just
    // the tint.
    for (int32_t id : Selection) SetTint(editor.tree->FindRunning(id), value);
}

}
