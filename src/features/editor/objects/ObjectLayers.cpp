/*
 * Creates, deletes, reorders and flags the layers of the level, and keeps the list of layers, the
 * running game and the history in step. The list is sorted by sorting layer, and within one of
 * these its order is the order of the layers. Operations change the level at once and then add a
 * record with the state before and after. Creating and deleting also hand on the active flag, and
 * the ids of the layers that had it and got it go into the record.
 */
#include "src/features/editor/objects/ObjectLayers.h"

#include <algorithm>

#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/game/objects/RavuLayerRef.h"

namespace Brastel {

namespace {

// A change of one layer, as a record.
template <class Change>
EditorHistoryChange Edit(const std::shared_ptr<RavuLayer>& layer, Change&& change) {
    // Both copies are needed, because the layer is changed in place and the live record would show
    // later edits too.
    const auto before = CopyRecord(layer);
    change(*layer);
    return EditLayerEditorHistoryChange{layer->id, before, CopyRecord(layer)};
}

// Gives the size of the list for an unknown id, which callers compare against before they use the
// place.
size_t PlaceOf(const LevelData& level, int32_t layerId) {
    return size_t(std::ranges::find(level.layers, layerId, &RavuLayer::id) - level.layers.begin());
}

}

// Also leaves the entered group if it lies in the layer. The result tells the caller whether to
// record a change of the selection, which isn't done here. It looks the objects up in the tree, so
// it has to run before they are unloaded.
bool ObjectLayers::DeselectFromLayer(int32_t layerId) {
    ObjectSelection& selection = *editor.selection;
    auto isInLayer = [&](int32_t id) {
        const auto object = editor.tree->Find(id);
        return object && object->layerId == layerId;
    };
    bool changed = false;
    for (int32_t id : selection.Selection) {
        if (isInLayer(id)) changed |= selection.Selection.Remove(id);
    }
    if (selection.ActiveObjectId != 0 && isInLayer(selection.ActiveObjectId)) {
        selection.ActiveObjectId = 0;
        changed = true;
    }
    return changed;
}

void ObjectLayers::SetActiveLayer(int32_t layerId) {
    if (!editor.MayEdit()) return;
    std::vector<EditorHistoryChange> changes;
    for (const std::shared_ptr<RavuLayer>& layer : editor.LevelData->layers) {
        const bool active = layer->id == layerId;
        // Layers that already have the right flag get no record. Going from a to c gives two, one
        // that turns a off and one that turns c on, and choosing the active layer again gives
        // none.
        if (layer->active == active) continue;
        changes.push_back(Edit(layer, [&](RavuLayer& edited) { edited.active = active; }));
    }
    if (changes.empty()) return;
    editor.AddChanges(std::move(changes));
    editor.RegisterChange("editor_change_edit_layers", true);
}

std::shared_ptr<RavuLayer> ObjectLayers::CreateLayer(ObjectSortingLayer sortingLayer) {
    if (!editor.MayEdit()) return nullptr;
    RecordList<RavuLayer>& layers = editor.LevelData->layers;
    // Has to be asked before the new layer gets the flag. It may be null, and the record then
    // holds 0.
    const std::shared_ptr<RavuLayer> previous = editor.LevelData->GetActiveRavuLayer();
    auto layer = std::make_shared<RavuLayer>();
    // Ids are drawn until one is free in this level. 0 is skipped, as it stands for no layer in
    // the record below.
    do layer->id = editor.game->GetNextRavuLayerId();
    while (layer->id == 0 || editor.LevelData->GetRavuLayer(layer->id));
    layer->sortingLayer = sortingLayer;
    // Finds the end of the layer's own sorting layer, so that the list stays sorted. With sorting
    // layers 1, 1 and 3, a new layer of 1 goes to index 2, in front of the others of its kind.
    const auto place =
        std::ranges::find_if(layers, [&](const auto& other) { return other->sortingLayer > sortingLayer; });
    // Taken before the insertion, which makes the iterator invalid.
    const auto order = int32_t(place - layers.begin());
    layers.insert(place, layer);
    editor.game->AddRavuLayer(layer);
    if (previous) previous->active = false;
    layer->active = true;

    editor.AddChange(CreateLayerEditorHistoryChange{
        .create = true,
        .layer = CopyRecord(layer),
        .order = order,
        .prevSelectedLayerId = previous ? previous->id : 0,
        .newSelectedLayerId = layer->id});
    editor.RegisterChange("editor_change_add_layer", true);
    editor.UpdateParallax();
    editor.UpdateUI();
    return layer;
}

void ObjectLayers::SetAllLayersHidden(bool hidden) {
    SetAll(&RavuLayer::hidden, hidden);
    for (const auto& [id, layer] : editor.game->ravuLayers) {
        // Uses the flag of the layer and not the argument: where SetAll was refused, what is shown
        // still agrees with the data.
        if (layer->transform) layer->transform->SetActive(!layer->layer->hidden);
    }
}

void ObjectLayers::SetAllLayersLocked(bool locked) { SetAll(&RavuLayer::locked, locked); }

void ObjectLayers::SetAll(bool RavuLayer::* flag, bool value) {
    if (!editor.MayEdit()) return;
    std::vector<EditorHistoryChange> changes;
    for (const std::shared_ptr<RavuLayer>& layer : editor.LevelData->layers) {
        // Layers that have the value already are left out. If that holds for all of them, the
        // selection isn't cleared either.
        if ((*layer).*flag == value) continue;
        changes.push_back(Edit(layer, [&](RavuLayer& edited) { edited.*flag = value; }));
    }
    if (changes.empty()) return;
    // Cleared for both values of the flag, and added after the layers so that it belongs to the
    // same step.
    editor.selection->Selection.Clear();
    editor.AddChanges(std::move(changes));
    editor.AddSelectionChange();
    editor.RegisterChange("editor_change_edit_layers", true);
    editor.selection->UpdateSelection();
    editor.UpdateLayerPanel();
}

void ObjectLayers::LayerOrderDown(int32_t layerId) { ChangeOrder(layerId, -1); }
void ObjectLayers::LayerOrderUp(int32_t layerId) { ChangeOrder(layerId, 1); }

// Past its neighbour, or to the other side of the characters where no neighbour of its own side is left.
void ObjectLayers::ChangeOrder(int32_t layerId, int step) {
    if (!editor.MayEdit()) return;
    RecordList<RavuLayer>& layers = editor.LevelData->layers;
    const size_t place = PlaceOf(*editor.LevelData, layerId);
    if (place == layers.size()) return;
    const std::shared_ptr<RavuLayer> layer = layers[place];
    const ObjectSortingLayer before = layer->sortingLayer;
    const size_t other = place + size_t(step);  // beyond the list at either end of it
    // For place 0 and step -1 the sum wraps round to the largest size_t, so one comparison covers
    // both ends of the list.
    if (other < layers.size() && layers[other]->sortingLayer == before) {
        std::swap(layers[place], layers[other]);
        editor.tree->UpdateObjectOrder(before);
    } else {
        const ObjectSortingLayer side =
            step < 0 ? ObjectSortingLayer::BACKGROUND : ObjectSortingLayer::FOREGROUND;
        if (before == side) return;
        // The layer keeps its index. It was the last of its side in that direction, so the list
        // stays sorted: when b2 in [b1, b2, f1] goes up, it becomes the backmost of the foreground
        // without a swap.
        layer->sortingLayer = side;
        editor.tree->UpdateObjectSortingLayer(*layer);
        editor.tree->UpdateObjectOrder();
    }
    editor.AddChange(ChangeLayerOrderEditorHistoryChange{
        .layerId = layerId,
        .prevOrder = int32_t(place),
        .prevSortingLayer = before,
        .newOrder = int32_t(PlaceOf(*editor.LevelData, layerId)),
        .newSortingLayer = layer->sortingLayer});
    editor.RegisterChange("editor_change_edit_layers", true);
    editor.UpdateLayerPanel();
}

void ObjectLayers::DeleteLayer(int32_t layerId) {
    if (!editor.MayEdit()) return;
    RecordList<RavuLayer>& layers = editor.LevelData->layers;
    const size_t place = PlaceOf(*editor.LevelData, layerId);
    if (place == layers.size()) return;
    // Comes first, while the tree still knows the objects.
    if (DeselectFromLayer(layerId)) editor.AddSelectionChange();

    const std::shared_ptr<RavuLayer> layer = layers[place];
    // The objects and the index are gathered before the unloading and the removal below, as the
    // record needs them to bring the layer back.
    CreateLayerEditorHistoryChange change{
        .create = false,
        .order = int32_t(place),
        .objectDatas = editor.tree->Collect(layer->objectIds),
        .rootObjectIds = layer->objectIds};
    editor.tree->Unload(change.objectDatas);
    layers.erase(layers.begin() + std::ptrdiff_t(place));
    editor.game->RemoveRavuLayer(layerId);
    if (layer->active) {
        layer->active = false;
        change.prevSelectedLayerId = layerId;
        if (!layers.empty()) {
            // The layer below takes over, or the new first one if the lowest was deleted. In [a,
            // b, c] deleting b activates a, and deleting a activates b, which is at index 0 by
            // then. With no layer left, none becomes active.
            RavuLayer& next = *layers[place == 0 ? 0 : place - 1];
            next.active = true;
            change.newSelectedLayerId = next.id;
        }
    }
    // Stored after the flag was cleared, so the record holds an inactive layer and
    // prevSelectedLayerId tells that it was the active one.
    change.layer = layer;
    editor.AddChange(std::move(change));
    editor.RegisterChange("editor_change_delete_layer", true);
    editor.selection->UpdateSelection();
}

}
