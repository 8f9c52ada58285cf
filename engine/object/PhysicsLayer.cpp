/*
 * Keeps one list of layer names for the whole program; a layer's number is its place in that list,
 * found by a linear search.
 */
#include "engine/object/PhysicsLayer.h"

#include <algorithm>
#include <string>
#include <vector>

namespace Brastel {

namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names = {"Default"};
    return names;
}

}

void SetPhysicsLayerNames(std::span<const std::string_view> names) {
    Names().assign(names.begin(), names.end());
}

bool FindPhysicsLayer(std::string_view name, int& layer) {
    auto found = std::ranges::find(Names(), name);
    if (found == Names().end()) {
        // A list that lacks "Default" still gives it number 0.
        if (name != "Default") return false;
        layer = 0;
    } else {
        layer = static_cast<int>(found - Names().begin());
    }
    return true;
}

}
