// The pictures that levels name by id: patterns of terrain and textures of particles.
//
// They are read when they are first asked for. Whoever holds one keeps it.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/DrawMaterial.h"
#include "engine/draw/Sprite.h"
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

namespace Brastel {

// The frames of a built-in pattern; empty for an id that isn't built in. 0 is plain white, 1 ice, 2 the
// floating zone.
const std::vector<std::shared_ptr<Texture>>& GetDefaultPatternTextures(int patternId);
int GetDefaultPatternCount();  // their ids count from 0

// Null for an unknown id.
std::shared_ptr<const Sprite> GetParticleSprite(std::string_view id);
// All particles of a texture and a way of blending share a material. An unknown id has the plain one.
std::shared_ptr<const DrawMaterial> GetParticleMaterial(std::string_view id, BlendMode blendMode);

}
