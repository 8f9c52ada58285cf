// Shows a sprite in the world: as it is, stretched, or with borders that keep their width.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class SpriteRenderer final : public Renderer {
public:
    const std::shared_ptr<const Sprite>& GetSprite() const { return sprite; }
    void SetSprite(std::shared_ptr<const Sprite> value);  // null: shows nothing
    void SetFlip(bool x, bool y);
    // The drawn size in units; a side of 0 is the sprite's own. A sprite with borders keeps their widths.
    Vector2 Size() const;
    void SetSize(Vector2 value);

    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;

private:
    DESCRIBED_PRIVATELY(SpriteRenderer)
    Rect Place() const;

    std::shared_ptr<const Sprite> sprite;
    Vector2 size;
    bool flipX = false, flipY = false;
};
DESCRIBE_DERIVED(SpriteRenderer, Renderer, sprite, size, flipX, flipY)

}
