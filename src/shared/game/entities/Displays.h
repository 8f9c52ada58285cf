// Entities that only show something: a picture, or a text.
#pragma once

#include "src/shared/game/entities/TintedEntity.h"
#include "src/shared/graphics/EntityLayer.h"
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

namespace Brastel {

class GameSprite;

struct SpriteEntityState : TintState {};
// The color and isStaticColor that loading fills in are inherited, as is the transform; only what
// is special to a picture stands here.
class SpriteEntity final : public TintedEntity<SpriteEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;
    void Initialize(Game& game) override;
    // Passes atlasName and spriteName on to gameSprite. Initialize does so once; whoever sets the
    // names later calls it again.
    void UpdateSprite();

    std::string atlasName, spriteName;
    BlendMode blendMode = BlendMode::ALPHA;
    bool flipX = false, flipY = false;
    EntityLayer layer = EntityLayer::OBJECTS;
    int32_t orderInLayer = 0;
    Ref<GameSprite> gameSprite;
};
DESCRIBE(SpriteEntity, gameSprite)

// Of the font sizes that levels store.
inline constexpr float UNITS_PER_POINT = 0.1f;

struct TextEntityState : TintState {};
class TextEntity final : public TintedEntity<TextEntityState> {
public:
    void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData) override;

    // Starts as a visible word, not as an empty string.
    std::string text = "Text";
    float width = 5, height = 2;  // of its box
    // By UNITS_PER_POINT the default of 8 points comes to 0.8 units.
    float fontSize = 8;           // in points
    EntityLayer layer = EntityLayer::OBJECTS;
    int32_t orderInLayer = 0;
};

}
