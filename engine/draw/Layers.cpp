/*
 * Holds two lists of names that last as long as the program, and turns a name into a number by its
 * place in its list. Sorting layers come from SetOrder and are counted from "Default"; render
 * layers join their list when they are first looked up. Both ParseField functions go through the
 * same lookups.
 */
#include "engine/draw/Layers.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Log.h"
#include "engine/object/FieldText.h"

namespace Brastel {

namespace {

// Settings of the program, the same for every game in it.
std::vector<std::string>& SortingLayerNames() {
    static std::vector<std::string> names{"Default"};
    return names;
}
std::vector<std::string>& RenderLayerNames() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}

void SortingLayer::SetOrder(std::span<const std::string_view> names) {
    // A SortingLayer holds only its number, so those looked up before a new order keep the old
    // place.
    SortingLayerNames().assign(names.begin(), names.end());
}

SortingLayer SortingLayer::Named(std::string_view name) {
    // "Default" has place 0 whatever stands behind it, so that a renderer that names no layer is there.
    const auto& names = SortingLayerNames();
    auto byDefault = std::ranges::find(names, "Default");
    auto found = std::ranges::find(names, name);
    if (found == names.end()) {
        if (name != "Default") Log::Warning("there is no sorting layer \"" + std::string(name) + "\"");
        return {};
    }
    // With Back, Default, Front the places are -1, 0 and 1. With Back and Front alone they are 1
    // and 2, so 0 stays behind both.
    return {int32_t(found - (byDefault == names.end() ? names.begin() - 1 : byDefault))};
}

bool ParseField(std::string_view text, SortingLayer& layer) {
    // Asked beforehand, because Named answers an unknown name with place 0 instead of a failure.
    if (std::ranges::find(SortingLayerNames(), text) == SortingLayerNames().end()) return false;
    layer = SortingLayer::Named(text);
    return true;
}

int RenderLayerNamed(std::string_view name) {
    auto& names = RenderLayerNames();
    auto found = std::ranges::find(names, name);
    if (found != names.end()) return int(found - names.begin());
    // RenderLayers has one bit for each layer in its 64.
    if (names.size() == 64) {
        Log::Error("no render layer is left for \"" + std::string(name) + "\"");
        return DEFAULT_RENDER_LAYER;
    }
    names.emplace_back(name);
    return int(names.size()) - 1;
}

bool ParseField(std::string_view text, RenderLayers& layers) {
    if (text.starts_with('!')) {
        // All that follows the "!" is a single name, not a list.
        layers.bits = ~RenderLayers::Only(text.substr(1)).bits;
        return true;
    }
    layers.bits = 0;
    for (std::string_view name : SplitFieldList(text)) layers.bits |= RenderLayers::Only(name).bits;
    return true;
}

}
