/*
 * Gives unnamed layers a localized name made from their id.
 */
#include "src/level/RavuLayer.h"

#include "src/ui/Localization.h"

namespace Brastel {

std::string RavuLayer::GetName() const { return name.empty() ? Localization::Get("layer_x", id) : name; }

}
