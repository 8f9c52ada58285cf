/*
 * Maps the layer values of entities and of objects to names of sorting layers, with the same names
 * for background and foreground in both.
 */
#include "src/shared/graphics/LayerNames.h"

namespace Brastel {

std::string_view GetLayerName(EntityLayer layer) {
    switch (layer) {
        case EntityLayer::UNDER:
            return "UnderDecoration";
        case EntityLayer::BACKGROUND:
            return "BackgroundDecoration";
        case EntityLayer::OBJECTS:
            return "Entities";
        case EntityLayer::FOREGROUND:
            return "ForegroundDecoration";
    }
    // An enum can hold a number that no case names, so the switch may fall through.
    return "";
}

std::string_view GetLayerName(ObjectSortingLayer layer) {
    switch (layer) {
        case ObjectSortingLayer::BACKGROUND:
            return "BackgroundDecoration";
        case ObjectSortingLayer::FOREGROUND:
            return "ForegroundDecoration";
    }
    return "";
}

}
