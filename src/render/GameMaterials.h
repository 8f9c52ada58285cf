// The materials of what levels show.
#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/Material.h"
#include "src/level/RavuPrefabPropertyId.h"

namespace Brastel {

// Any other value is ALPHA.
const std::shared_ptr<const Material>& GetMaterial(BlendMode mode);

// Draws a particle picture by its id in the catalogue; an unknown id gives a plain square. One material for all
// who ask.
std::shared_ptr<const Material> GetParticleMaterial(std::string_view textureId, BlendMode mode);

}
