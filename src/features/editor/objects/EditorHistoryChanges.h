// The records of the object editor's history: what a step changed, with both sides of it.
//
// Each holds copies of its own, made with CopyRecord: what is in the level goes on changing. What was created
// or deleted says which with `create`. EditorHistory.cpp puts them back.
#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/data/OrderedSet.h"
#include "src/features/editor/LevelSettings.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

// How a list of ids changed: the stretch in which both sides differ. A large layer costs no more than a small
// one.
struct IdListChange {
    IdListChange() = default;
    IdListChange(const std::vector<int32_t>& before, const std::vector<int32_t>& after);

    void Restore(std::vector<int32_t>& ids, bool undo) const;

    size_t start = 0;
    std::vector<int32_t> prevObjectIds, newObjectIds;  // from there on
};

struct ChangeSelectionEditorHistoryChange {
    OrderedSet<int32_t> prevSelection;
    int32_t prevActiveObjectId = 0;  // the group that was entered; 0: none
    OrderedSet<int32_t> newSelection;
    int32_t newActiveObjectId = 0;
};

struct CreateObjectsEditorHistoryChange {
    struct Change {
        std::vector<int32_t> rootObjectIds;  // what came or went right there, in order
        IdListChange objectIds;              // of the layer or the group
    };

    bool create = false;
    RecordList<RavuObjectData> objectDatas;     // with everything below them
    OrderedMap<int32_t, Change> layerChanges;   // by the id of the layer
    OrderedMap<int32_t, Change> objectChanges;  // by the id of the group
};

struct EditObjectEditorHistoryChange {
    int32_t objectId = 0;
    std::shared_ptr<RavuObjectData> prevObjectData, newObjectData;
};

struct ChangeOrderEditorHistoryChange {
    int32_t layerId = 0, parentObjectId = 0;  // 0: right in the layer
    IdListChange objectIds;
};

struct GroupEditorHistoryChange {
    struct Change {
        std::shared_ptr<RavuObjectData> groupObjectData;
        RecordList<RavuObjectData> prevGroupChildren, newGroupChildren;
    };

    bool group = false;  // else ungrouped
    int32_t layerId = 0, parentObjectId = 0;
    IdListChange objectIds;
    std::vector<Change> changes;
};

struct CreateLayerEditorHistoryChange {
    bool create = false;
    std::shared_ptr<RavuLayer> layer;
    int32_t order = 0;                       // its place among the layers
    RecordList<RavuObjectData> objectDatas;  // all that stood in it
    std::vector<int32_t> rootObjectIds;
    int32_t prevSelectedLayerId = 0, newSelectedLayerId = 0;  // the active ones; 0: none, or it stayed
};

// The list of the layer's objects doesn't count: other records restore it.
struct EditLayerEditorHistoryChange {
    int32_t layerId = 0;
    std::shared_ptr<RavuLayer> prevLayer, newLayer;
};

struct ChangeLayerOrderEditorHistoryChange {
    int32_t layerId = 0;
    int32_t prevOrder = 0;
    ObjectSortingLayer prevSortingLayer{};
    int32_t newOrder = 0;
    ObjectSortingLayer newSortingLayer{};
};

struct CreateScriptEditorHistoryChange {
    bool create = false;
    int32_t scriptId = 0;
    std::shared_ptr<RavuScript> script;
    size_t place = 0;  // among the scripts; the history fills it
};

struct EditScriptEditorHistoryChange {
    int32_t scriptId = 0;
    std::shared_ptr<RavuScript> prevScript, newScript;
};

struct CreateVariableEditorHistoryChange {
    bool create = false;
    int32_t variableId = 0;
    std::shared_ptr<RavuVariable> variable;
    size_t place = 0;
};

struct EditVariableEditorHistoryChange {
    int32_t variableId = 0;
    std::shared_ptr<RavuVariable> prevVariable, newVariable;
};

struct EditLevelPropertiesEditorHistoryChange {
    using Change = LevelSettings;
    Change prevProperties, newProperties;
};

using EditorHistoryChange = std::variant<
    ChangeSelectionEditorHistoryChange, CreateObjectsEditorHistoryChange, EditObjectEditorHistoryChange,
    ChangeOrderEditorHistoryChange, GroupEditorHistoryChange, CreateLayerEditorHistoryChange,
    EditLayerEditorHistoryChange, ChangeLayerOrderEditorHistoryChange, CreateScriptEditorHistoryChange,
    EditScriptEditorHistoryChange, CreateVariableEditorHistoryChange, EditVariableEditorHistoryChange,
    EditLevelPropertiesEditorHistoryChange>;

// One step: what happened, by the key of its text, and all that it changed.
struct EditorHistoryData {
    std::string key;
    std::vector<EditorHistoryChange> changes;
};

}
