// Shows the pictures of a pattern one after another on a renderer.
#pragma once

#include <memory>
#include <vector>

#include "engine/renderers/Renderer.h"

namespace Brastel {

class GameTextureAnimator final : public Component {
public:
    // The frame stays, wrapped into the new list. A speed that isn't above 0 holds the picture still.
    void Initialize(
        Ref<Renderer> shown, std::vector<std::shared_ptr<Texture>> pictures, float animationSpeed);
    const std::shared_ptr<Texture>& CurrentTexture() const;  // there must be one
    void Update() override;

    int32_t Frame = 0;

private:
    void Wrap(double frames);

    Ref<Renderer> rendererRef;
    std::vector<std::shared_ptr<Texture>> textures;
    float timePerFrame = 0;  // 0: still
    float time = 0;          // towards the next frame
};
DESCRIBE(GameTextureAnimator)

}
