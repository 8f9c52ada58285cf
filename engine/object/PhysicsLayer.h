// Names for the physics layers of objects, which are numbers from 0 to 31.
#pragma once

#include <span>
#include <string_view>

namespace Brastel {

// The project's layers in the order of their numbers. Before anything names one.
void SetPhysicsLayerNames(std::span<const std::string_view> names);
// False for an unknown name, which leaves the layer alone. "Default" is always 0.
bool FindPhysicsLayer(std::string_view name, int& layer);

}
