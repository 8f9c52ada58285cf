// The layers of an object level. Each operation is one step of the history.
#pragma once

#include <memory>

#include "src/shared/level/objects/RavuLayer.h"

namespace Brastel {

class RavuEditorScreen;

class ObjectLayers {
public:
    explicit ObjectLayers(RavuEditorScreen& editor) : editor(editor) {}

    void SetActiveLayer(int32_t layerId);  // it takes new objects
    std::shared_ptr<RavuLayer> CreateLayer(
        ObjectSortingLayer sortingLayer);  // null while nothing may be edited
    void SetAllLayersHidden(bool hidden);
    void SetAllLayersLocked(bool locked);
    void LayerOrderDown(int32_t layerId);
    void LayerOrderUp(int32_t layerId);
    void DeleteLayer(int32_t layerId);

    // Takes its objects out of the selection, and leaves a group in it. True when that changed something; the
    // caller records it.
    bool DeselectFromLayer(int32_t layerId);

private:
    void SetAll(bool RavuLayer::* flag, bool value);
    void ChangeOrder(int32_t layerId, int step);

    RavuEditorScreen& editor;
};

}
