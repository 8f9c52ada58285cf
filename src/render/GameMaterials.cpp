/*
 * Picks materials by blend mode; those with a particle texture are made at the first request and
 * then shared through a service of the current Runtime.
 */
#include "src/render/GameMaterials.h"

#include <map>
#include <string>

#include "engine/content/Content.h"
#include "engine/object/Runtime.h"
#include "src/level/LevelCatalogue.h"

namespace Brastel {

namespace {

struct ParticleMaterials {
    std::map<std::pair<std::string, Blending>, std::shared_ptr<const Material>, std::less<>> made;
};

// The two that pass keep their number in the cast, so both enums have to agree on them.
Blending BlendingOf(BlendMode mode) {
    return mode == BlendMode::ADDITIVE || mode == BlendMode::SUBTRACTIVE ? Blending(mode) : Blending::ALPHA;
}

}

const std::shared_ptr<const Material>& GetMaterial(BlendMode mode) { return Material::Plain(BlendingOf(mode)); }

std::shared_ptr<const Material> GetParticleMaterial(std::string_view textureId, BlendMode mode) {
    const std::string* address = GetLevelCatalogue().particleTextures.Find(textureId);
    if (!address) return Material::Plain(Blending::ALPHA);
    auto& made = Runtime::Current().Service<ParticleMaterials>().made;
    // A first request puts an empty pointer here, which the block below fills. Should loading the
    // texture throw, it stays empty and the next request tries again.
    std::shared_ptr<const Material>& material = made[{std::string(textureId), BlendingOf(mode)}];
    if (!material) {
        Material copy = *Material::Plain(BlendingOf(mode));
        copy.texture = Content::Current().Get<Texture>(*address);
        material = std::make_shared<Material>(std::move(copy));
    }
    return material;
}

}
