// Sprites that were packed into common pictures when content was built.
//
// Everything about them is there at once, outlines for colliders included. A picture itself is read in the
// background once somebody asks for a sprite of it and there are graphics, and by whoever needs its pixels
// earlier. Those of an atlas "onDemand" wait for ReadAhead: the menu shows one theme of three, and each takes
// 25 MB.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"

namespace Brastel {

struct ContentEntry;

class SpriteAtlas : public std::enable_shared_from_this<SpriteAtlas> {
public:
    explicit SpriteAtlas(const ContentEntry& entry);

    // Null when it has no sprite of that name. A sprite keeps its atlas.
    std::shared_ptr<const Sprite> GetSprite(std::string_view name) const;
    const std::vector<Sprite>& Sprites() const { return sprites; }  // in the order of the alphabet

    void ReadAhead() const;    // before somebody draws them
    bool HasPictures() const;  // none is being read

private:
    struct Page;
    bool onDemand = false;
    std::vector<std::shared_ptr<Page>> pages;
    std::vector<Sprite> sprites;
};

}
