/*
 * Collects the changes of one editing operation into a step and replays such steps, backwards or
 * forwards, on the level and the running game. StartEditObject keeps an object as it was and
 * EndEditObject as it became, AddChange takes the other records, and RegisterChange closes the
 * step under its key. Undo and Redo pass a step to Restore, where a Restorer handles each record
 * by its type. The fields openEdits and ending guard the order of the calls, while scriptIds and
 * variableIds hold the order from which the place of a deleted script or variable is read.
 */
#include "src/features/editor/objects/EditorHistory.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/features/editor/objects/EditorVisuals.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"

namespace Brastel {

namespace {

// Else a growing history would copy all its records.
static_assert(std::is_nothrow_move_constructible_v<EditorHistoryData>);

// Other records tell what came into a layer and left it.
std::shared_ptr<RavuLayer> WithoutObjects(const RavuLayer& source) {
    auto layer = std::make_shared<RavuLayer>(source);
    layer->objectIds = {};
    return layer;
}

}

// --- Collecting a step ------------------------------------------------------------------------------------

void EditorHistory::Clear() {
    steps.Clear();
    DropChanges();
}

// All three go back together: a leftover openEdits would make the next RegisterChange throw, and a
// leftover ending the next StartEditObject.
void EditorHistory::DropChanges() {
    currentData = {};
    openEdits = 0;
    ending = false;
}

// Call it before the object is changed, since the copy is taken right here. The empty
// newObjectData marks the record as open until EndEditObject or EndAllEdits fills it.
void EditorHistory::StartEditObject(const RavuObjectData& objectData) {
    if (ending) throw ArgumentError("History already ending");
    currentData.changes.push_back(EditObjectEditorHistoryChange{
        .objectId = objectData.id, .prevObjectData = std::make_shared<RavuObjectData>(objectData)});
    ++openEdits;
}

void EditorHistory::EndEditObject(const RavuObjectData& objectData) {
    for (EditorHistoryChange& change : currentData.changes) {
        auto* edit = std::get_if<EditObjectEditorHistoryChange>(&change);
        // Takes the first open record of this object, so one that was opened twice has its older
        // record closed first. Nothing is set before a record is found, so the throw below leaves
        // the step as it was.
        if (!edit || edit->objectId != objectData.id || edit->newObjectData) continue;
        edit->newObjectData = std::make_shared<RavuObjectData>(objectData);
        ending = true;
        --openEdits;
        return;
    }
    throw ArgumentError("History too many end calls");
}

void EditorHistory::EndAllEdits() {
    // An open record whose object has left the level has no later state to keep, so it is dropped.
    // After this pass no record is open, and RegisterChange will accept the step.
    std::erase_if(currentData.changes, [&](EditorHistoryChange& change) {
        auto* edit = std::get_if<EditObjectEditorHistoryChange>(&change);
        if (!edit || edit->newObjectData) return false;
        const auto object = editorScreen.tree->Find(edit->objectId);
        if (!object) return true;
        edit->newObjectData = std::make_shared<RavuObjectData>(*object);
        return false;
    });
    openEdits = 0;
}

void EditorHistory::AddChange(EditorHistoryChange change) {
    ending = true;
    // This writes the place into the record, so it comes before the record is moved into the step.
    NotePlace(change);
    if (auto* edit = std::get_if<EditLayerEditorHistoryChange>(&change)) {
        // Replay keeps the list that the layer in the level has at that time, so neither side
        // needs its own.
        edit->prevLayer = WithoutObjects(*edit->prevLayer);
        edit->newLayer = WithoutObjects(*edit->newLayer);
    }
    currentData.changes.push_back(std::move(change));
}

void EditorHistory::RegisterChange(const std::string& key) {
    // Tested before anything changes, so a step with an open edit is still there to be closed or
    // dropped.
    if (openEdits > 0) throw ArgumentError("History missing end calls");
    currentData.key = key;
    // The exchange leaves currentData empty for the next step.
    steps.Add(std::exchange(currentData, {}));
    ending = false;
    Log::Info("register change history=" + std::to_string(steps.Count()));
}

const EditorHistoryData* EditorHistory::Undo() {
    if (!CanUndo()) return nullptr;
    const EditorHistoryData& step = steps.Undo();
    Restore(step, true);
    Log::Info("undo historyPos=" + std::to_string(steps.Applied()));
    return &step;
}

const EditorHistoryData* EditorHistory::Redo() {
    if (!CanRedo()) return nullptr;
    const EditorHistoryData& step = steps.Redo();
    Restore(step, false);
    Log::Info("redo historyPos=" + std::to_string(steps.Applied()));
    return &step;
}

// --- Putting it back --------------------------------------------------------------------------------------

namespace {

// Picks the side to go to and copies it. The copy goes into the level and is edited there, while
// the record stays as it was for the next replay.
template <class T>
std::shared_ptr<T> Side(const std::shared_ptr<T>& before, const std::shared_ptr<T>& after, bool undo) {
    return CopyRecord(undo ? before : after);
}

// Whether an object whose record changed like that only moved.
bool HasSameLook(const RavuObjectData& a, const RavuObjectData& b) {
    if (a.properties.Count() != b.properties.Count()) return false;
    // Compares in order, so the same properties in another order count as a different look. Paths
    // are compared by content: two lists with equal points match, as do two missing ones, but not
    // one that is there and one that isn't.
    return std::ranges::equal(a.properties, b.properties, [](const auto& one, const auto& other) {
        if (one.key != other.key || !one.value.PropertyEquals(other.value)) return false;
        const VectorListsPtr paths = one.value.VectorListsValue(), others = other.value.VectorListsValue();
        return paths == others || (paths && others && *paths == *others);
    });
}

// Puts an entry into an ordered map where it was: scripts run in their order.
template <class Map, class Key, class Value>
void SetAt(Map& map, const Key& key, Value value, size_t place) {
    // Relies on Set adding a new key at the end. To put 7 at place 1 of 4, 9, the 9 is moved
    // aside, 7 is added and 9 follows it, which gives 4, 7, 9. A place past the end moves nothing,
    // and the entry becomes the last.
    Map later;
    size_t index = 0;
    for (auto& entry : map) {
        if (index++ >= place) later.Set(entry.key, std::move(entry.value));
    }
    for (const auto& entry : later) map.Remove(entry.key);
    map.Set(key, std::move(value));
    for (auto& entry : later) map.Set(entry.key, std::move(entry.value));
}

template <class Map>
std::vector<int32_t> KeysOf(const Map& map) {
    std::vector<int32_t> keys;
    for (const auto& entry : map) keys.push_back(entry.key);
    return keys;
}

// Puts the changes of one history record back.
class Restorer {
public:
    Restorer(RavuEditorScreen& editor, bool undo)
        : editor(editor), tree(*editor.tree), level(*editor.LevelData), game(*editor.game), undo(undo) {}

    void operator()(const ChangeSelectionEditorHistoryChange& change) {
        // Only ids are assigned. As this record comes last in a step, undo handles it first, when
        // objects that were deleted aren't back in the level yet.
        editor.selection->Selection = undo ? change.prevSelection : change.newSelection;
        editor.selection->ActiveObjectId = undo ? change.prevActiveObjectId : change.newActiveObjectId;
    }

    void operator()(const CreateObjectsEditorHistoryChange& change) {
        // True for redoing a creation and for undoing a deletion. In the other two cases the
        // objects have to go.
        const bool exist = undo != change.create;
        // Load below is given only ids, so the records must stand in the level before it.
        if (exist) PutIntoLevel(change.objectDatas);
        for (const auto& [layerId, made] : change.layerChanges) RestoreList(layerId, 0, made, exist);
        for (const auto& [groupId, made] : change.objectChanges) RestoreList(0, groupId, made, exist);
        if (exist) return;
        // Comes after the lists are restored, so no layer or group names these objects any more
        // when they are unloaded.
        tree.Unload(change.objectDatas);
        for (const auto& [groupId, made] : change.objectChanges) tree.ForgetRenderers(groupId);
    }

    void operator()(const EditObjectEditorHistoryChange& change) {
        const auto data = Side(change.prevObjectData, change.newObjectData, undo);
        const auto& other = undo ? change.newObjectData : change.prevObjectData;
        // The level and the running object get the same record, so a later edit of one is seen by
        // the other.
        level.objects.Set(change.objectId, data);
        RavuObjectRef* running = tree.FindRunning(change.objectId);
        if (!running) return;
        running->objectData = data;
        // The depth isn't taken from the record: the object keeps the z it has now.
        game.InitializeRavuObjectTransform(*running, running->transform->LocalPosition().z);
        if (data->prefabId != other->prefabId) {
            tree.ShowWithPrefab(*data);  // which may build it again
            running = tree.FindRunning(change.objectId);
            if (!running) return;
        } else if (!HasSameLook(*data, *other)) {
            // Skipped when the step only moved the object, as the transform is already set above.
            game.InitializeRavuObjectProperties(*running, RavuObjectUpdate::ALL);
        }
        if (data->tag.Get() != other->tag.Get()) {
            game.UpdateObjectTag(*running, data->tag.Get(), other->tag.Get());
        }
        tree.CheckInitOnTransformChangeRecursive(change.objectId);
    }

    void operator()(const ChangeOrderEditorHistoryChange& change) {
        const auto parent = tree.FindParent(change.layerId, change.parentObjectId);
        if (!parent) return;
        // The ids must be in their old or new order before the drawing order is worked out from
        // them.
        change.objectIds.Restore(parent->Ids(), undo);
        tree.UpdateObjectOrder(parent->layer->sortingLayer);
    }

    void operator()(const GroupEditorHistoryChange& change) {
        const auto parent = tree.FindParent(change.layerId, change.parentObjectId);
        if (!parent) return;
        change.objectIds.Restore(parent->Ids(), undo);
        for (const GroupEditorHistoryChange::Change& made : change.changes) {
            const ObjectDataList& children = undo ? made.prevGroupChildren : made.newGroupChildren;
            // True for redoing a grouping and for undoing an ungrouping: the children go into the
            // group. Otherwise they come out of it, with the records they had outside.
            if (change.group != undo) {
                tree.PutIntoGroup(*parent, CopyRecord(made.groupObjectData), PutIntoLevel(children));
            } else {
                tree.TakeOutOfGroup(*parent, made.groupObjectData->id, PutIntoLevel(children));
            }
        }
        tree.UpdateObjectOrder(parent->layer->sortingLayer);
    }

    void operator()(const CreateLayerEditorHistoryChange& change) {
        if (undo == change.create) {
            // The layer still exists here, and its objects are unloaded before it is taken from
            // the level and the game.
            Activate(change);
            tree.Unload(change.objectDatas);
            std::erase_if(level.layers, [&](const auto& layer) { return layer->id == change.layer->id; });
            game.RemoveRavuLayer(change.layer->id);
        } else {
            const auto layer = CopyRecord(change.layer);
            // A place past the end puts the layer last. So does a negative order, which becomes a
            // huge number as size_t.
            const size_t place = std::min(size_t(change.order), level.layers.size());
            level.layers.insert(level.layers.begin() + std::ptrdiff_t(place), layer);
            // From here each step needs the one before: Load looks for objects by id in a layer
            // the game knows, and Activate finds the layer only once it is in the level.
            PutIntoLevel(change.objectDatas);
            game.AddRavuLayer(layer);
            tree.Load({layer, nullptr}, change.rootObjectIds);
            Activate(change);
            editor.UpdateParallax();
        }
        tree.UpdateObjectOrder(change.layer->sortingLayer);
    }

    void operator()(const EditLayerEditorHistoryChange& change) {
        const auto found = std::ranges::find(level.layers, change.layerId, &RavuLayer::id);
        if (found == level.layers.end()) return;
        const auto layer = Side(change.prevLayer, change.newLayer, undo);
        // The list in the record was emptied by AddChange, so the layer takes over the current
        // one. Without this line it would lose its objects.
        layer->objectIds = std::move((*found)->objectIds);
        *found = layer;
        if (RavuLayerRef* running = game.GetRavuLayer(change.layerId)) {
            running->layer = layer;
            game.InitializeRavuLayer(*running);
        }
        editor.UpdateParallax();
    }

    void operator()(const ChangeLayerOrderEditorHistoryChange& change) {
        const auto layer = level.GetRavuLayer(change.layerId);
        if (!layer) return;
        std::erase(level.layers, layer);
        // Counted without the layer itself, which was just taken out. Moving A to place 2 in A, B,
        // C leaves B, C and then gives B, C, A.
        const size_t place = std::min(size_t(undo ? change.prevOrder : change.newOrder), level.layers.size());
        level.layers.insert(level.layers.begin() + std::ptrdiff_t(place), layer);
        const ObjectSortingLayer sortingLayer = undo ? change.prevSortingLayer : change.newSortingLayer;
        if (layer->sortingLayer != sortingLayer) {
            layer->sortingLayer = sortingLayer;
            tree.UpdateObjectSortingLayer(*layer);
        }
        tree.UpdateObjectOrder();
    }

    void operator()(const CreateScriptEditorHistoryChange& change) {
        if (undo == change.create) {
            level.ravuScripts.Remove(change.scriptId);
            game.RemoveScript(change.scriptId);
            return;
        }
        const auto script = CopyRecord(change.script);
        SetAt(level.ravuScripts, change.scriptId, script, change.place);
        game.LoadRavuScript(script);
        // The game walks its own list.
        std::unique_ptr<RavuScriptRef> running = game.RemoveScript(change.scriptId);
        // RemoveScript hands over the running script, so it can be moved to its place without
        // being loaded a second time.
        SetAt(game.scripts->all, change.scriptId, std::move(running), change.place);
    }

    void operator()(const EditScriptEditorHistoryChange& change) {
        const auto script = Side(change.prevScript, change.newScript, undo);
        level.ravuScripts.Set(change.scriptId, script);
        // A script that isn't running is changed in the level only.
        if (auto* running = game.scripts->all.Find(change.scriptId)) (*running)->script = script;
    }

    void operator()(const CreateVariableEditorHistoryChange& change) {
        if (undo == change.create) {
            level.variables.Remove(change.variableId);
            game.RemoveVariable(change.variableId);
            return;
        }
        const auto variable = CopyRecord(change.variable);
        SetAt(level.variables, change.variableId, variable, change.place);
        game.LoadVariable(variable);
    }

    void operator()(const EditVariableEditorHistoryChange& change) {
        const auto variable = Side(change.prevVariable, change.newVariable, undo);
        level.variables.Set(change.variableId, variable);
        if (auto* running = game.scripts->variables.Find(change.variableId)) (*running)->variable = variable;
    }

    void operator()(const EditLevelPropertiesEditorHistoryChange& change) {
        // Here before is the side the level has now, and after the one it is to get. For undo
        // these are newProperties and prevProperties.
        const LevelSettings& before = undo ? change.newProperties : change.prevProperties;
        const LevelSettings& after = undo ? change.prevProperties : change.newProperties;
        after.Restore(before, *editor.LocalLevel, level);
        editor.UpdateLevelProperties();
        editor.UpdateTheme();
    }

private:
    ObjectDataList PutIntoLevel(const ObjectDataList& objects) {
        // The returned list holds the very records that were set in the level, so a caller that
        // passes it on to the tree works on those and not on the history's.
        ObjectDataList copies = objects;
        for (const auto& copy : copies) level.objects.Set(copy->id, copy);
        return copies;
    }

    void RestoreList(
        int32_t layerId, int32_t groupId, const CreateObjectsEditorHistoryChange::Change& made, bool exist) {
        const auto parent = tree.FindParent(layerId, groupId);
        if (!parent) return;
        // One of the two ids is 0, depending on whether the parent is a layer or a group. The list
        // is put back first, then what came back is loaded.
        made.objectIds.Restore(parent->Ids(), undo);
        if (exist) tree.Load(*parent, made.rootObjectIds);
    }

    void Activate(const CreateLayerEditorHistoryChange& change) {
        // An id without a layer is passed over. Switching off comes first, so a layer named on
        // both sides ends up active.
        auto set = [&](int32_t layerId, bool active) {
            if (auto layer = level.GetRavuLayer(layerId)) layer->active = active;
        };
        set(undo ? change.newSelectedLayerId : change.prevSelectedLayerId, false);
        set(undo ? change.prevSelectedLayerId : change.newSelectedLayerId, true);
    }

    RavuEditorScreen& editor;
    ObjectTree& tree;
    LevelData& level;
    Game& game;
    bool undo;
};

}

void EditorHistory::Restore(const EditorHistoryData& data, bool undo) {
    Restorer restorer(editorScreen, undo);
    auto restore = [&](const EditorHistoryChange& change) { std::visit(restorer, change); };
    if (undo) {
        // Backwards, because places and stretches of ids fit only the state right after their own
        // change.
        std::for_each(data.changes.rbegin(), data.changes.rend(), restore);
    } else {
        std::ranges::for_each(data.changes, restore);
    }
    // Replay may have added or removed scripts and variables, and the next deletion reads its
    // place from these lists.
    NotePlaces();
}

// --- Where scripts and variables stand --------------------------------------------------------------------

void EditorHistory::NotePlaces() {
    scriptIds = KeysOf(editorScreen.LevelData->ravuScripts);
    variableIds = KeysOf(editorScreen.LevelData->variables);
}

// A record comes after its change, when what was deleted has no place any more.
void EditorHistory::NotePlace(EditorHistoryChange& change) {
    auto note = [&](auto& created, int32_t id, std::vector<int32_t>& ids) {
        // What was created is in the level already, so the lists are read again to contain it. The
        // parameter ids refers to the member and sees the new content.
        if (created.create) NotePlaces();
        const auto found = std::ranges::find(ids, id);
        created.place = size_t(found - ids.begin());
        // Taking the id out keeps several deletions in one step right. With 4, 7, 9 noted,
        // deleting 7 and then 9 gives place 1 both times; undo puts 9 back at 1, then 7 at 1, and
        // has 4, 7, 9 again.
        if (!created.create && found != ids.end()) ids.erase(found);
    };
    if (auto* script = std::get_if<CreateScriptEditorHistoryChange>(&change)) {
        note(*script, script->scriptId, scriptIds);
    } else if (auto* variable = std::get_if<CreateVariableEditorHistoryChange>(&change)) {
        note(*variable, variable->variableId, variableIds);
    }
}

}
