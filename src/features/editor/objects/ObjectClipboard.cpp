/*
 * Turns the selection into a record whose positions are relative to the selection's pivot, and
 * makes new objects from such a record or straight from the selection. Copy and Cut fill the
 * record, Paste adds the place it finds to the stored positions, and Duplicate goes around the
 * record and leaves it as it was. Paste and Duplicate end in Finish, which selects the new objects
 * and closes the step of the history. Code that pairs roots with data or copies by index relies on
 * the roots coming first in the same order.
 */
#include "src/features/editor/objects/ObjectClipboard.h"

#include "engine/widgets/Rectangle.h"
#include "src/client/audio/Audio.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

std::shared_ptr<EditorClipboard> ObjectClipboard::CreateClipboard() const {
    const ObjectSelection& selection = *editor.selection;
    auto clipboard = std::make_shared<EditorClipboard>();
    clipboard->levelId = editor.LevelData->id;
    clipboard->rootObjectIds.assign(selection.Selection.begin(), selection.Selection.end());
    const ObjectDataList selected = editor.tree->Collect(clipboard->rootObjectIds);
    clipboard->objectDatas = selected;  // copies

    // The pivot in the level: where layers are drawn doesn't count.
    Vector2 pivot = selection.selectionPivot;
    // Inside an entered group the pivot is in that group's space, so a temporary point with the
    // group as its parent carries it into the level. The root transforms below are in the level
    // too, and the difference of the two would mean nothing otherwise.
    if (const auto group = editor.tree->Find(selection.ActiveObjectId)) {
        RavuObjectData point;
        point.pos = pivot;
        point.parentId = group->id;
        pivot = editor.LevelData->GetGlobalTransform(point).pos;
    }
    // With the pivot at x = 3.25 in a cell whose corner is at 3, the offset is -0.25. Pasting into
    // a cell with its corner at 7 then gives 7 - (-0.25) = 7.25, the same spot within the cell.
    clipboard->gridOffset = EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(pivot)) - pivot;
    for (size_t n = 0; n < clipboard->rootObjectIds.size(); ++n) {
        RavuObjectData& root = *clipboard->objectDatas[n];
        // The transform has to be read before parentId becomes 0, because the parents are part of
        // it.
        TransformData transform = editor.LevelData->GetGlobalTransform(root);
        transform.pos = transform.pos - pivot;
        clipboard->rootTransforms.push_back(transform);
        root.parentId = 0;
    }
    return clipboard;
}

void ObjectClipboard::Copy() {
    if (editor.selection->Selection.IsEmpty()) return;
    Clipboard = CreateClipboard();
    editor.UpdateUI();
    editor.ShowStep(Localization::Get("selection_copied"));
}

void ObjectClipboard::Cut() {
    if (editor.selection->Selection.IsEmpty() || !editor.MayEdit()) return;
    // The clipboard is filled first, since DeleteSelection empties the selection. That call also
    // registers the step, so none is registered here.
    Clipboard = CreateClipboard();
    editor.groups->DeleteSelection();
    editor.ShowStep(Localization::Get("selection_cut"));
}

// The middle of the view in the level, in the cell where the objects were in theirs.
Vector2 ObjectClipboard::GetPastePlace(const Object& layer) const {
    RavuEditorUIBase* ui = editor.FindUI();
    const Vector2 screenPos = ui && ui->viewportCenterTransform
                                  ? Rectangle::Of(*ui->viewportCenterTransform)->OnScreen().Center()
                                  : editor.canvas->GetScreenPos(editor.canvas->CameraPosition());
    const Vector2 place = ObjectTree::ToLocal(layer, editor.canvas->GetWorldPos(screenPos));
    if (!editor.GridSnapping) return place;
    return EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(place)) - Clipboard->gridOffset;
}

void ObjectClipboard::Paste() {
    if (!Clipboard || !editor.MayEdit()) return;
    const auto parent = editor.tree->RequireActiveParent();
    const Object* layer = parent ? editor.tree->TransformOf({parent->layer, nullptr}) : nullptr;
    if (!layer || !editor.groups->CheckDepth(*parent, Clipboard->objectDatas)) return;

    ObjectDataList objects = Clipboard->objectDatas;
    IdChanges ids, formerIds;
    // Ids from another level may belong to unrelated objects here, so links are dropped then.
    // Within the same level the ids are mapped to themselves and handed on to the copying.
    if (Clipboard->levelId == editor.LevelData->id) {
        for (const auto& object : objects) formerIds.Set(object->id, object->id);
    } else {
        ForgetLinks(objects);
    }
    const ObjectDataList copies = editor.tree->CopyFor(*parent, objects, ids, formerIds);
    const Vector2 place = GetPastePlace(*layer);
    std::vector<int32_t> roots;
    for (size_t n = 0; n < Clipboard->rootObjectIds.size(); ++n) {
        RavuObjectData& root = *copies[n];
        TransformData target = Clipboard->rootTransforms[n];
        target.pos = target.pos + place;
        // The stored transform is one in the level. It is converted through the copy's new parent,
        // so a paste into a scaled or turned group keeps the look of the original.
        target = editor.LevelData->GetLocalTransform(root, target);
        root.pos = target.pos;
        root.scale = target.scale;
        root.rotation = target.rotation;
        roots.push_back(root.id);
    }
    editor.tree->Create(*parent, copies, roots);
    Finish(roots, "editor_change_paste_objects");
}

void ObjectClipboard::Duplicate() {
    const OrderedSet<int32_t> selected = editor.selection->Selection;
    if (selected.IsEmpty() || !editor.MayEdit()) return;
    std::vector<int32_t> roots;
    for (int32_t id : selected) {
        const auto source = editor.tree->Find(id);
        const auto parent = source ? editor.tree->ParentOf(*source) : std::nullopt;
        if (!parent) continue;
        // The id changes start afresh for each selected root, so copying one root knows nothing of
        // the new ids of another.
        IdChanges ids;
        const ObjectDataList copies = editor.tree->CopyFor(*parent, editor.tree->Collect(id), ids);
        roots.push_back(copies.front()->id);
        editor.tree->Create(*parent, copies, {copies.front()->id});
    }
    Finish(roots, "editor_change_duplicate_objects");
    editor.ShowStep(Localization::Get("selection_duplicated"));
}

void ObjectClipboard::Finish(const std::vector<int32_t>& created, const std::string& key) {
    editor.selection->Selection.Clear();
    for (int32_t id : created) editor.selection->Selection.Add(id);
    // The new selection is added before RegisterChange, so that it belongs to the same step as the
    // created objects.
    editor.AddSelectionChange();
    editor.RegisterChange(key, true);
    editor.selection->UpdateSelection();
    Audio::PlaySound(editor.moveEndAudioPreset);
}

}
