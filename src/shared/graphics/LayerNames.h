// The layers of the picture that levels name by number.
#pragma once

#include <string_view>

#include "engine/renderers/Renderer.h"
#include "src/shared/graphics/EntityLayer.h"
#include "src/shared/level/objects/RavuLayer.h"

namespace Brastel {

// Empty for a value that is none of the layers.
std::string_view GetLayerName(EntityLayer layer);
std::string_view GetLayerName(ObjectSortingLayer layer);

// Whether an entity of a tile level wants another place in the picture than its template has. Those of object
// levels lie in the layers of their objects.
template <class T>
bool HasOwnLayer(const T& entity) {
    return !entity.ravuObject && (entity.layer != EntityLayer::OBJECTS || entity.orderInLayer != 0);
}

template <class T>
void SetLayer(Renderer& renderer, const T& entity) {
    renderer.SetSortingLayer(SortingLayer::Named(GetLayerName(entity.layer)));
    renderer.SetOrder(entity.orderInLayer);
}

}
