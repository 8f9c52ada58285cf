// The picture of a level sprite in pickers and property rows, by atlas and name.
#pragma once

#include "src/client/ui/images/ImageLoader.h"
#include "src/shared/graphics/GameSprite.h"

namespace Brastel {

class GameSpriteView final : public ImageLoader {
public:
    void Initialize(
        std::string_view atlasName, std::string_view spriteName, ImageCallback callback = nullptr) {
        ImageLoader::Initialize(GameSprite::GetAddress(atlasName, spriteName), std::move(callback));
    }
};
DESCRIBE_DERIVED(GameSpriteView, ImageLoader)

}
