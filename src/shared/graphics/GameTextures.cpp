/*
 * Finds the pictures that the level catalogue lists and keeps them in a service of the runtime, so
 * a second request finds the first one's result. Patterns are cached by index, particle sprites by
 * id. A particle's materials are cached beside its sprite and made from that sprite's texture.
 */
#include "src/shared/graphics/GameTextures.h"

#include <array>
#include <string>

#include "engine/content/Content.h"
#include "engine/data/OrderedMap.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

struct ParticleTexture {
    std::shared_ptr<const Sprite> sprite;
    std::array<std::shared_ptr<const DrawMaterial>, 3>
        materials;  // by the way of blending, once they are needed
};

// What was asked for in this run of the program.
struct GameTextures {
    std::vector<std::vector<std::shared_ptr<Texture>>> patterns;
    OrderedMap<std::string, ParticleTexture> particles;
};

GameTextures& Loaded() { return Runtime::Current().Service<GameTextures>(); }

ParticleTexture* FindParticleTexture(std::string_view id) {
    OrderedMap<std::string, ParticleTexture>& loaded = Loaded().particles;
    if (ParticleTexture* found = loaded.Find(id)) return found;
    const std::string* address = GetLevelCatalogue().particleTextures.Find(id);
    if (!address) return nullptr;
    // The entry is made only once the catalogue knows the id, so unknown ids leave nothing behind
    // in the cache.
    ParticleTexture& made = loaded[id];
    made.sprite = Content::Current().Get<Sprite>(*address);
    return &made;
}

}

const std::vector<std::shared_ptr<Texture>>& GetDefaultPatternTextures(int patternId) {
    // Callers get a reference, so the empty answer has to outlive the call.
    static const std::vector<std::shared_ptr<Texture>> NONE;
    const auto& addresses = GetLevelCatalogue().patterns;
    if (patternId < 0 || patternId >= int(addresses.size())) return NONE;
    auto& patterns = Loaded().patterns;
    // Grown to full size before a reference to a pattern is handed out; later calls with the same
    // count move nothing.
    patterns.resize(addresses.size());
    if (patterns[patternId].empty()) {
        for (const std::string& address : addresses[patternId]) {
            patterns[patternId].push_back(Content::Current().Get<Texture>(address));
        }
    }
    return patterns[patternId];
}

int GetDefaultPatternCount() { return int(GetLevelCatalogue().patterns.size()); }

std::shared_ptr<const Sprite> GetParticleSprite(std::string_view id) {
    const ParticleTexture* texture = FindParticleTexture(id);
    return texture ? texture->sprite : nullptr;
}

std::shared_ptr<const DrawMaterial> GetParticleMaterial(std::string_view id, BlendMode blendMode) {
    ParticleTexture* texture = FindParticleTexture(id);
    const size_t index = size_t(blendMode);  // levels may say any number
    // A negative mode turns into a large index, so this one comparison catches both ends. With
    // three slots, mode 3 already gets the plain material.
    if (!texture || index >= texture->materials.size()) return DrawMaterial::Plain(Blending::ALPHA);
    std::shared_ptr<const DrawMaterial>& material = texture->materials[index];
    if (!material) {
        material = std::make_shared<DrawMaterial>(
            DrawMaterial{.blending = Blending(blendMode), .texture = texture->sprite->texture});
    }
    return material;
}

}
