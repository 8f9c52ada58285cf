/*
 * Registers itself as its object's group in the draw list while enabled and passes null when
 * disabled. A new layer or order marks the whole subtree, since it places everything below; while
 * disabled it is merely stored.
 */
#include "engine/renderers/SortingGroup.h"

#include "engine/object/Runtime.h"
#include "engine/renderers/DrawList.h"

namespace Brastel {

REGISTER_COMPONENT(SortingGroup)

SortingGroup::SortingGroup() : number(NextDrawNumber()) {}

void SortingGroup::SetSortingLayer(SortingLayer value) {
    if (sortingLayer == value) return;
    sortingLayer = value;
    if (IsActiveAndEnabled()) Runtime::Current().Service<DrawList>().MarkTreeChanged(*object);
}

void SortingGroup::SetOrder(int32_t value) {
    if (order == value) return;
    order = value;
    if (IsActiveAndEnabled()) Runtime::Current().Service<DrawList>().MarkTreeChanged(*object);
}

void SortingGroup::OnEnable() { Runtime::Current().Service<DrawList>().SetGroup(*object, this); }
void SortingGroup::OnDisable() { Runtime::Current().Service<DrawList>().SetGroup(*object, nullptr); }

}
