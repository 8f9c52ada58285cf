// Draws a subtree as one unit: nothing else comes between its parts.
//
// Its layer, order and depth place the whole; those of the renderers below sort them among each other.
#pragma once

#include "engine/draw/Layers.h"
#include "engine/object/Object.h"

namespace Brastel {

class SortingGroup final : public Component {
public:
    SortingGroup();

    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer value);
    int32_t Order() const { return order; }
    void SetOrder(int32_t value);

    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(SortingGroup)
    friend class DrawList;

    SortingLayer sortingLayer;
    int32_t order = 0;
    uint32_t number;
};
DESCRIBE(SortingGroup, sortingLayer, order)

}
