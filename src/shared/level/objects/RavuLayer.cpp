/*
 * Names a layer for players, building a localized name from the id where none is stored.
 */
#include "src/shared/level/objects/RavuLayer.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string RavuLayer::GetName() const { return name.empty() ? Localization::Get("layer_x", id) : name; }

}
